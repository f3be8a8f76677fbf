import type { ComponentProps } from 'react'

import { cn } from '../variants.ts'

/** A placeholder in the size its class gives, for content that is on its way. */
export function Skeleton({ className, ...rest }: ComponentProps<'div'>) {
  return (
    <div
      aria-hidden
      className={cn(
        'animate-skeleton rounded-medium bg-wash/8 motion-reduce:animate-none',
        className,
      )}
      {...rest}
    />
  )
}
