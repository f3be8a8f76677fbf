/*
 * Draws a line one pixel thick on Base UI's separator. A vertical line has no height of its own:
 * it stretches to its row, so it needs a flex or grid parent.
 */
import { Separator } from '@base-ui/react/separator'
import type { ComponentProps } from 'react'

import { cn } from '../variants.ts'

export type DividerProps = ComponentProps<'div'> & {
  orientation?: 'horizontal' | 'vertical'
  intent?: 'outline' | 'outline-high'
}

export function Divider({
  orientation = 'horizontal',
  intent = 'outline',
  className,
  ...rest
}: DividerProps) {
  return (
    <Separator
      orientation={orientation}
      className={cn(
        'shrink-0',
        orientation === 'horizontal' ? 'h-px w-full' : 'w-px self-stretch',
        intent === 'outline' ? 'bg-outline' : 'bg-outline-high/45',
        className,
      )}
      {...rest}
    />
  )
}
