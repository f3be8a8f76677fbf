/*
 * Draws one answer as a toggle-like button, with a colour dot or an icon in front and a mark
 * behind once it is picked. It keeps no state: the caller decides what is picked.
 */
import type { ComponentProps, ReactNode } from 'react'

import { cn } from '../../../design-system/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'

/**
 * The button's own color attribute is taken out so that null can be passed for "no colour".
 */
type ChoiceButtonProps = Omit<ComponentProps<'button'>, 'color'> & {
  isPicked: boolean
  color?: string | null
  icon?: ReactNode
}

/**
 * The order of the props matters: aria-pressed and className follow the spread, so a className
 * from the caller has no effect, while type can still be replaced. A colour wins over an icon.
 */
export function ChoiceButton({ isPicked, color, icon, children, ...rest }: ChoiceButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      aria-pressed={isPicked}
      className={cn(
        OPTION_LOOK,
        'flex min-h-11 items-center gap-2.5 px-3.5 py-2.5 text-body-2 font-semibold',
      )}
    >
      {color ? (
        <span
          aria-hidden
          className="size-4.5 shrink-0 rounded-full ring-1 ring-on-surface/15"
          style={{ backgroundColor: color }}
        />
      ) : (
        icon
      )}
      <span className="flex min-w-0 flex-1 flex-col gap-1 wrap-anywhere">{children}</span>
      {isPicked && <PickedMark />}
    </button>
  )
}
