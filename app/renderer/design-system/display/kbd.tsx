/*
 * Draws a keyboard key as a `kbd` element. Each size fixes the height and sets an equal minimum
 * width, so a single letter gets a square key while a longer label widens it. While pressed, the
 * key moves down and loses its shadow.
 */
import type { ComponentProps } from 'react'

import { tv, type VariantProps } from '../variants.ts'

const kbdVariants = tv({
  base: 'inline-flex shrink-0 items-center justify-center rounded-medium border font-mono font-medium active:translate-y-0.5 active:shadow-none',
  variants: {
    size: {
      sm: 'h-5 min-w-5 px-1 text-caption',
      md: 'h-6 min-w-6 px-1.5 text-body-2',
      lg: 'h-7 min-w-7 px-2 text-body-1',
    },
    variant: {
      solid: 'border-outline bg-neutral-container text-on-neutral-container shadow-small',
      outline: 'border-outline bg-surface text-on-surface-muted shadow-small dark:bg-white/5',
      ghost: 'border-transparent text-on-surface-muted',
    },
  },
  defaultVariants: { size: 'md', variant: 'solid' },
})

export type KbdProps = ComponentProps<'kbd'> & VariantProps<typeof kbdVariants>

/** A key as it stands on the keyboard. */
export function Kbd({ size, variant, className, ...rest }: KbdProps) {
  return <kbd className={kbdVariants({ size, variant, className })} {...rest} />
}
