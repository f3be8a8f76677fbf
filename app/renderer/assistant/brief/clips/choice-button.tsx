import type { ReactNode } from 'react'

import { cn } from '../../../design-system/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'

/** The names of shapes in the texts of a plan. */
export const FORMAT_NAMES = { '9:16': 'vertical', '16:9': 'horizontal', '1:1': 'square' } as const

export const CHOICE_LIST = 'relative -m-1 grid max-h-120 gap-2 overflow-y-auto p-1 @md:grid-cols-2'

type ChoiceButtonProps = {
  picture: ReactNode
  title: string
  detail: ReactNode
  isPicked: boolean
  /** Missing where a plan can't do without it, or has no room for it */
  onToggle?: () => void
}

export function ChoiceButton({ picture, title, detail, isPicked, onToggle }: ChoiceButtonProps) {
  return (
    <button
      type="button"
      aria-pressed={isPicked}
      aria-disabled={!onToggle}
      className={cn(
        OPTION_LOOK,
        'flex size-full items-center gap-3 p-2 pr-3 aria-disabled:cursor-not-allowed',
      )}
      onClick={onToggle}
    >
      {picture}
      <span className="min-w-0 flex-1">
        <span title={title} className="line-clamp-2 text-body-2 font-semibold wrap-anywhere">
          {title}
        </span>
        <span className="block truncate text-caption text-on-surface-muted">{detail}</span>
      </span>
      {isPicked ? (
        <PickedMark />
      ) : (
        <span aria-hidden className="size-5 shrink-0 rounded-full border border-outline-field" />
      )}
    </button>
  )
}
