/*
 * Draws a score as an arc over a pale track, with the number in the middle. The arc takes its
 * colour from the same verdict as the panel's text. A null score leaves the bare track.
 */
import type { ComponentProps } from 'react'

import { cn } from '../../design-system/index.ts'
import { qualityVerdict } from './quality-report.ts'

const RING_COLOURS = { good: 'stroke-success', fair: 'stroke-alert', poor: 'stroke-error' }
/**
 * The radius plus half the stroke is 18, which just fills the 36-unit box. A path length of 100
 * lets the score serve as the dash length: 76 draws 76 hundredths of the circle.
 */
const RING = { cx: 18, cy: 18, r: 16.5, fill: 'none', strokeWidth: 3, pathLength: 100 }

/** A score out of 100 inside a ring that is filled as far; its size comes from the class. */
export function ScoreRing(props: ComponentProps<'span'> & { score: number | null }) {
  const { score, className, ...rest } = props
  return (
    <span
      {...rest}
      className={cn(
        'relative grid shrink-0 place-items-center font-semibold tabular-nums',
        className,
      )}
    >
      <svg aria-hidden viewBox="0 0 36 36" className="absolute inset-0 size-full -rotate-90">
        <circle {...RING} className="stroke-on-surface/12" />
        {score !== null && (
          <circle
            {...RING}
            strokeDasharray={`${score} 100`}
            strokeLinecap="round"
            className={RING_COLOURS[qualityVerdict(score)]}
          />
        )}
      </svg>
      {score}
    </span>
  )
}
