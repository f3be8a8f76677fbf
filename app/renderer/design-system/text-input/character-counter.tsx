/*
 * Shows a text's length against its limit and recolours as the limit nears.
 */
import type { ComponentProps } from 'react'

import { cn } from '../variants.ts'

export type CharacterCounterProps = ComponentProps<'span'> & { value: number; max: number }

export function CharacterCounter({ value, max, className, ...rest }: CharacterCounterProps) {
  // Of 20, 18 adds text-alert and 20 also text-error; a max of 0 adds neither.
  const ratio = max > 0 ? value / max : 0
  return (
    <span
      aria-live="polite"
      className={cn(
        'text-caption text-on-surface-muted tabular-nums',
        ratio >= 0.9 && 'text-alert',
        ratio >= 1 && 'text-error',
        className,
      )}
      {...rest}
    >
      {`${value}/${max}`}
    </span>
  )
}
