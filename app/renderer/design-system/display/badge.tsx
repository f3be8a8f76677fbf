/*
 * Renders a small label whose look comes from four independent choices. The intent sets the role
 * colours, and the variant decides whether these fill the badge, outline it or tint it. So
 * `filled` with `danger` joins `bg-role` with `role-error`.
 */
import type { ComponentProps } from 'react'

import { Slot } from '../slot.tsx'
import { tv, type VariantProps } from '../variants.ts'

/**
 * Gradient intents bring a background of their own instead of a role, so a compound entry gives
 * them their text colour whatever the variant. The other compound entries adjust single pairs,
 * such as an outlined `surface` badge, which takes the text colour around it.
 */
const badgeVariants = tv({
  base: 'inline-flex shrink-0 items-center justify-center gap-1 font-bold whitespace-nowrap [&_svg]:shrink-0',
  variants: {
    variant: {
      filled: 'bg-role text-on-role',
      outline: 'border border-current text-role',
      tinted: 'bg-role-container text-on-role-container',
    },
    intent: {
      main: 'role-main',
      support: 'role-support',
      accent: 'role-accent',
      basic: 'role-basic',
      success: 'role-success',
      alert: 'role-alert',
      danger: 'role-error',
      info: 'role-info',
      neutral: 'role-neutral',
      surface: 'role-surface',
      'main-gradient': 'border-0 bg-main-gradient',
      'secondary-gradient': 'border-0 bg-secondary-gradient',
      'terciary-gradient': 'border-0 bg-terciary-gradient',
    },
    size: {
      sm: 'h-5 px-2 text-caption [&_svg]:size-3 [&_svg]:stroke-[2.5]',
      md: 'h-6 px-3 text-body-2 [&_svg]:size-3.5 [&_svg]:stroke-[2.25]',
      lg: 'h-7 gap-1.5 px-4 text-body-1 [&_svg]:size-4',
    },
    shape: { pill: 'rounded-full', rounded: 'rounded-medium', square: 'rounded-none' },
  },
  compoundVariants: [
    {
      intent: ['main-gradient', 'secondary-gradient', 'terciary-gradient'],
      class: 'text-on-gradient',
    },
    { variant: 'outline', intent: 'surface', class: 'text-current' },
    { variant: 'tinted', intent: 'surface', class: 'bg-transparent' },
    { variant: 'tinted', intent: 'basic', class: 'bg-wash/7 dark:bg-white/9' },
  ],
})

export type BadgeProps = ComponentProps<'span'> &
  VariantProps<typeof badgeVariants> & { asChild?: boolean }

export function Badge({
  variant = 'filled',
  intent = 'basic',
  size = 'sm',
  shape = 'pill',
  asChild = false,
  className,
  ...rest
}: BadgeProps) {
  // With `asChild` the class and the remaining props go to `Slot` instead of a span of the badge's
  // own.
  const Frame = asChild ? Slot : 'span'
  return <Frame className={badgeVariants({ variant, intent, size, shape, className })} {...rest} />
}
