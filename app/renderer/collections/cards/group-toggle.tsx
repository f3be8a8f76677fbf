/*
 * Draws a heading whose button reports and toggles whether a section is open. The open state
 * belongs to the caller, which must change it in response to the callback.
 */
import { ChevronDownIcon } from 'lucide-react'

import { cn } from '../../design-system/index.ts'

type GroupToggleProps = {
  label: string
  /**
   * Colours the small dot before the label; without it no dot is drawn.
   */
  markerClassName?: string
  isOpen: boolean
  onToggle: () => void
}

/** The heading of a part of the list, which folds it away. */
export function GroupToggle({ label, markerClassName, isOpen, onToggle }: GroupToggleProps) {
  // The button sits inside the heading, so the section stays reachable by heading navigation while
  // aria-expanded tells its state.
  return (
    <h2 className="min-w-0 flex-1">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="focus-ring flex h-8 w-full items-center gap-2 rounded-large px-2 text-caption-highlight text-on-surface-muted tabular-nums transition-colors hover:text-on-surface"
      >
        <ChevronDownIcon
          aria-hidden
          className={cn('size-3.5 shrink-0 transition-transform', !isOpen && '-rotate-90')}
        />
        {markerClassName && (
          <span className={cn('size-1.5 shrink-0 rounded-full', markerClassName)} />
        )}
        <span className="truncate">{label}</span>
      </button>
    </h2>
  )
}
