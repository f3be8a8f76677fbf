import { ChevronDownIcon } from 'lucide-react'
import type { ReactNode } from 'react'

import { cn } from '../../../design-system/index.ts'

type FoldToggleProps = { isOpen: boolean; onToggle: () => void; children: ReactNode }

/** The line that a list of clips is folded into. */
export function FoldToggle({ isOpen, onToggle, children }: FoldToggleProps) {
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      className="focus-ring flex h-8 items-center gap-1.5 rounded-large pr-3 pl-1 text-caption-highlight text-on-surface-muted tabular-nums transition-colors hover:text-on-surface"
      onClick={onToggle}
    >
      <ChevronDownIcon
        aria-hidden
        className={cn(
          'size-3.5 transition-transform motion-reduce:transition-none',
          !isOpen && '-rotate-90',
        )}
      />
      {children}
    </button>
  )
}
