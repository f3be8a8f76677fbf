import type { ComponentProps } from 'react'

import { tv, type VariantProps } from '../variants.ts'

const kbdVariants = tv({
  base: 'inline-flex shrink-0 items-center justify-center rounded-medium font-sans font-medium',
  variants: {
    size: {
      sm: 'h-5 min-w-5 px-1 text-small',
      md: 'h-6 min-w-6 px-1.5 text-caption',
    },
    variant: {
      outline: 'border border-outline bg-surface text-on-surface-muted dark:bg-white/5',
      ghost: 'text-on-surface-muted',
    },
  },
  defaultVariants: { size: 'sm', variant: 'outline' },
})

export type KbdProps = ComponentProps<'kbd'> & VariantProps<typeof kbdVariants>

/** A key as it stands on the keyboard. */
export function Kbd({ size, variant, className, ...rest }: KbdProps) {
  return <kbd className={kbdVariants({ size, variant, className })} {...rest} />
}
