import { CheckIcon } from 'lucide-react'

import { cn } from '../../design-system/index.ts'

/** Brief, progress and outcome follow each other in the thread, so they share one frame. */
export const THREAD_CARD = 'w-full rounded-panel border border-outline bg-surface text-on-surface'

export const OPTION_LOOK =
  'focus-ring relative min-w-0 rounded-extra-large border border-outline bg-surface text-left transition-[background-color,border-color,opacity] duration-150 enabled:hover:border-outline-field enabled:hover:bg-surface-hovered disabled:not-aria-pressed:opacity-dim-2 aria-pressed:border-main! aria-pressed:bg-main-container!'

export function PickedMark({ className }: { className?: string }) {
  return (
    <span
      aria-hidden
      className={cn(
        'grid size-5 shrink-0 place-items-center rounded-full bg-main-solid text-white',
        className,
      )}
    >
      <CheckIcon className="size-3 stroke-3" />
    </span>
  )
}
