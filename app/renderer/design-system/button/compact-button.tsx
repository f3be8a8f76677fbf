/*
 * Renders a small native button whose classes come from a tone and a size.
 */
import type { ComponentProps } from 'react'

import { tv, type VariantProps } from '../variants.ts'

/**
 * The disabled look follows the native attribute through the disabled: classes, so it needs no
 * variant of its own. A button given neither tone nor size becomes a small control.
 */
const compactButtonVariants = tv({
  base: 'focus-ring inline-flex shrink-0 items-center justify-center gap-1.5 rounded-large font-medium whitespace-nowrap transition-colors duration-150 select-none disabled:cursor-not-allowed disabled:opacity-dim-2 [&_svg]:shrink-0',
  variants: {
    tone: {
      control: 'border border-outline bg-surface text-on-surface hovered:bg-surface-hovered',
      primary: 'bg-main font-bold text-on-main hovered:bg-main-hovered',
      ghost: 'text-on-surface-muted hovered:bg-wash/6 hovered:text-on-surface',
      danger: 'text-error hovered:bg-error/8',
      success: 'bg-success-container text-on-success-container',
    },
    size: {
      sm: 'h-7 px-2.5 text-caption [&_svg]:size-3.5',
      md: 'h-8.5 px-3 text-body-2 [&_svg]:size-4',
    },
  },
  defaultVariants: { tone: 'control', size: 'sm' },
})

export type CompactButtonProps = ComponentProps<'button'> &
  VariantProps<typeof compactButtonVariants>

/** A button for dense panels and lists. */
export function CompactButton({ tone, size, className, ...rest }: CompactButtonProps) {
  // The type stands before the spread, so the button does not submit a form unless the caller asks
  // for it. The class name is taken out of the rest, or it would replace the recipe's classes.
  return (
    <button type="button" className={compactButtonVariants({ tone, size, className })} {...rest} />
  )
}
