import type { ComponentProps, CSSProperties } from 'react'

import { cn } from '../variants.ts'

export type ShimmerTextProps = ComponentProps<'span'> & {
  /** How wide the shine is, in pixels. */
  shimmerWidth?: number
  durationMs?: number
}

/** A text that a shine passes over, for names and steps that are still being made. */
export function ShimmerText({
  shimmerWidth = 100,
  durationMs = 2000,
  className,
  style,
  ...rest
}: ShimmerTextProps) {
  const shine = {
    '--shine-width': `${shimmerWidth}px`,
    animationDuration: `${durationMs}ms`,
    ...style,
  } as CSSProperties
  return (
    <span
      className={cn('shimmer-text mx-auto block max-w-md', className)}
      style={shine}
      {...rest}
    />
  )
}
