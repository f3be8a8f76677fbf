/*
 * Draws two kinds of horizontal bar that share one track style: progress of work, which may be
 * unknown, and a meter for an amount that is known. Both hold the value between zero and `max`
 * before Base UI turns it into the width of the filled part. The intent's class on the track
 * supplies the role colour that fills the bar.
 */
import { Meter as HeadlessMeter } from '@base-ui/react/meter'
import { Progress } from '@base-ui/react/progress'
import type { ComponentProps } from 'react'

import { CHOICE_ROLES, type ChoiceIntent } from '../form/choice-roles.ts'
import { cn } from '../variants.ts'

type BarLook = { intent?: ChoiceIntent; shape?: 'pill' | 'square' }

const TRACK = 'relative h-1.5 w-full overflow-hidden bg-wash/10'

export type ProgressBarProps = ComponentProps<'div'> &
  BarLook & {
    /** Without a value the bar only shows that work goes on. */
    value?: number | null
    max?: number
  }

export function ProgressBar({
  value = null,
  max = 100,
  intent = 'main',
  shape = 'pill',
  className,
  ...rest
}: ProgressBarProps) {
  // With a `max` of 100, 130 becomes 100 and -5 becomes 0. Null has to stay null, since `Math.max`
  // would turn it into 0 and the sliding bar for unfinished work would become an empty one.
  const bounded = value === null ? null : Math.min(Math.max(value, 0), max)
  return (
    <Progress.Root value={bounded} max={max} className={cn('w-full', className)} {...rest}>
      <Progress.Track
        className={cn(TRACK, CHOICE_ROLES[intent], shape === 'pill' && 'rounded-full')}
      >
        <Progress.Indicator
          className={cn(
            'h-full rounded-[inherit] bg-role transition-[width] duration-200',
            bounded === null && 'w-2/5 animate-sliding-bar motion-reduce:[animation-duration:3s]',
          )}
        />
      </Progress.Track>
    </Progress.Root>
  )
}

export type MeterProps = ComponentProps<'div'> &
  BarLook & {
    /**
     * Required, as a meter has no unknown state. A value of 3 with a `max` of 4 fills three
     * quarters.
     */
    value: number
    max?: number
    /** Colours the filled part. */
    indicatorClassName?: string
  }

/** A known amount out of a whole, such as credits left. */
export function Meter({
  value,
  max = 100,
  intent = 'main',
  shape = 'pill',
  indicatorClassName,
  className,
  ...rest
}: MeterProps) {
  return (
    <HeadlessMeter.Root
      value={Math.min(Math.max(value, 0), max)}
      max={max}
      className={cn('w-full', className)}
      {...rest}
    >
      <HeadlessMeter.Track
        className={cn(TRACK, CHOICE_ROLES[intent], shape === 'pill' && 'rounded-full')}
      >
        <HeadlessMeter.Indicator
          className={cn(
            'h-full rounded-[inherit] bg-role transition-[width] duration-200',
            indicatorClassName,
          )}
        />
      </HeadlessMeter.Track>
    </HeadlessMeter.Root>
  )
}
