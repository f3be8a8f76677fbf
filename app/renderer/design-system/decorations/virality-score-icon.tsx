/*
 * Draws three sparkles as one SVG path, filled with a brand gradient for a high score and with the
 * current text colour otherwise. The caller decides which, for instance with
 * `isHighViralityScore`.
 */
import { useId } from 'react'

import { cn } from '../variants.ts'

export const HIGH_VIRALITY_SCORE = 80

const VIRALITY_GRADIENT = [
  ['0%', 'var(--color-kavie-purple)'],
  ['33%', 'var(--color-kavie-pink)'],
  ['66%', 'var(--color-kavie-hot-pink)'],
  ['100%', 'var(--color-kavie-peach)'],
] as const

/**
 * Joined into one path, the stars share a single gradient that runs across all three.
 */
const SPARKLES = [star(10, 13, 9), star(19, 5, 4), star(19.5, 19, 3)].join('')

/**
 * The limit itself counts as high: 80 passes, 79.9 does not.
 */
export function isHighViralityScore(score: number): boolean {
  return score >= HIGH_VIRALITY_SCORE
}

export type ViralityScoreIconProps = { className?: string; isHighScore?: boolean }

export function ViralityScoreIcon({ className, isHighScore = true }: ViralityScoreIconProps) {
  // Each icon needs its own gradient id on the page; characters that could upset `url(#…)` are
  // stripped.
  const id = `virality-gradient-${useId().replace(/\W/g, '')}`
  return (
    <svg aria-hidden viewBox="0 0 24 24" className={cn('size-4 shrink-0 text-main', className)}>
      {isHighScore && (
        <linearGradient id={id}>
          {VIRALITY_GRADIENT.map(([offset, color]) => (
            <stop key={offset} offset={offset} style={{ stopColor: color }} />
          ))}
        </linearGradient>
      )}
      <path d={SPARKLES} fill={isHighScore ? `url(#${id})` : 'currentColor'} />
    </svg>
  )
}

/** Four points whose sides curve in towards the middle. */
function star(x: number, y: number, radius: number): string {
  // Control points this near the centre pull the sides inwards: with a radius of 7 they lie 1 off
  // it on each axis, the tips 7.
  const waist = radius / 7
  const sides = [
    [x + waist, y - waist, x + radius, y],
    [x + waist, y + waist, x, y + radius],
    [x - waist, y + waist, x - radius, y],
    [x - waist, y - waist, x, y - radius],
  ]
  return `M${x} ${y - radius}${sides.map((side) => `Q${side.join(' ')}`).join('')}Z`
}
