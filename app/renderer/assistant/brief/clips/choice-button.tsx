import type { ComponentProps, ReactNode } from 'react'

import { cn } from '../../../design-system/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'
import { ClipTitle } from './clip-title.tsx'

/** The names of shapes in the texts of a plan. */
export const FORMAT_NAMES = { '9:16': 'vertical', '16:9': 'horizontal', '1:1': 'square' } as const

/** What is said in a clip takes more room than its row. */
export const CHOICE_LIST =
  'relative -m-1 grid max-h-120 gap-2 overflow-y-auto p-1 has-data-clip-text:max-h-180 @md:grid-cols-2'

type ChoiceButtonProps = {
  picture: ReactNode
  title: string
  detail: ReactNode
  isPicked: boolean
  /** It goes. */
  isOut?: boolean
  /** Missing where a plan can't do without it, or has no room for it */
  onToggle?: () => void
  /** Missing where nobody may call it something else */
  onRename?: ComponentProps<typeof ClipTitle>['onWrite']
  /** What else may become of it */
  end?: ReactNode
  /** What is chosen of it beside that */
  foot?: ReactNode
}

export function ChoiceButton({ onRename, end, foot, ...choice }: ChoiceButtonProps) {
  if (!end && foot === undefined)
    return <PlainChoice {...choice} look={cn(OPTION_LOOK, 'size-full')} />
  return (
    <div
      className={cn(
        // A list may end in a line that stays there.
        'scroll-mt-1 scroll-mb-10 rounded-extra-large border transition-colors duration-150',
        choice.isPicked
          ? 'border-main bg-main-container'
          : 'border-outline bg-surface hover:border-outline-field',
      )}
    >
      <div className="group/clip flex items-center rounded-extra-large bg-inherit">
        <ClipTitle title={choice.title} picture={choice.picture} onWrite={onRename}>
          <PlainChoice {...choice} look="focus-ring min-w-0 flex-1 rounded-extra-large text-left" />
        </ClipTitle>
        {end}
      </div>
      {foot}
    </div>
  )
}

type PlainChoiceProps = Omit<ChoiceButtonProps, 'onRename' | 'end' | 'foot'> & { look: string }

function PlainChoice({
  picture,
  title,
  detail,
  isPicked,
  isOut,
  look,
  onToggle,
}: PlainChoiceProps) {
  return (
    <button
      type="button"
      aria-pressed={isPicked}
      aria-disabled={!onToggle}
      className={cn(look, 'flex items-center gap-3 p-2 pr-3 aria-disabled:cursor-not-allowed')}
      onClick={onToggle}
    >
      {picture}
      <span className="min-w-0 flex-1 pointer-coarse:pr-6">
        <span
          title={title}
          className={cn(
            'line-clamp-2 text-body-2 font-semibold wrap-anywhere',
            isOut && 'text-on-surface-muted line-through',
          )}
        >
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
