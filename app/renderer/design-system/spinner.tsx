/*
 * Draws a spinning ring from a bordered span, either as a status with hidden text for screen
 * readers or as decoration they skip.
 */
import type { ComponentProps } from 'react'

import { tv, type VariantProps } from './variants.ts'

/**
 * Two coloured sides and two transparent ones make the turning arc; isBackgroundVisible tints the
 * transparent pair to complete the track. By default the ring follows the surrounding text, in
 * colour and at 1em in size. Reduced motion slows the turn instead of stopping it.
 */
const spinnerVariants = tv({
  base: 'inline-block shrink-0 animate-spin rounded-full border-2 border-t-current border-r-current border-b-transparent border-l-transparent motion-reduce:[animation-duration:2s]',
  variants: {
    intent: {
      current: '',
      main: 'text-main',
      success: 'text-success',
      error: 'text-error',
      white: 'text-white',
    },
    size: {
      current: 'size-[1em]',
      xs: 'size-3',
      sm: 'size-4',
      md: 'size-6',
      lg: 'size-8',
      full: 'size-full',
    },
    isBackgroundVisible: { true: 'border-b-neutral-container border-l-neutral-container' },
  },
  defaultVariants: { intent: 'current', size: 'current' },
})

export type SpinnerProps = ComponentProps<'span'> &
  VariantProps<typeof spinnerVariants> & {
    /** Announces the wait; without it the spinner is mere decoration. */
    label?: string
  }

export function Spinner({
  size,
  intent,
  isBackgroundVisible,
  label,
  className,
  ...rest
}: SpinnerProps) {
  // An empty label counts as none, so the span is then hidden from assistive technology.
  return (
    <span
      role={label ? 'status' : undefined}
      aria-hidden={label ? undefined : true}
      className={spinnerVariants({ size, intent, isBackgroundVisible, className })}
      {...rest}
    >
      {label && <span className="sr-only">{label}</span>}
    </span>
  )
}
