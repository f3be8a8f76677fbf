import { END, pointAt, type Span } from './points.ts'
import type { Duration } from './times.ts'

const PLACES: [RegExp, number][] = [
  [/\b(?:last|final|closing|latter|ending|end)\b/i, -1],
  [/\b(?:second|2nd|middle)\b/i, 1],
  [/\b(?:first|1st|opening|beginning|start|initial)\b/i, 0],
  [/\b(?:third|3rd)\b/i, 2],
]
/** "Somewhere in the beginning" may be anywhere in the first third, but nobody cuts that much "off the start". */
export const EDGE =
  /^(?:somewhere )?(?:(?:in|at|near|from) )?the (?:very )?(?:beginning|start|middle|end)$/i
const SHARES: [RegExp, number][] = [
  [/\bhal(?:f|ves)\b/i, 2],
  [/\bthirds?\b/i, 3],
  [/\bquarters?\b/i, 4],
  [EDGE, 3],
]

export const ordinalIn = (said: string): number | undefined =>
  PLACES.find(([words]) => words.test(said))?.[1]

/** "The second half", "the first three quarters" */
export function shareNamed(said: string): Span | undefined {
  const parts = SHARES.find(([words]) => words.test(said))?.[1]
  const place = ordinalIn(said)
  if (parts === undefined || place === undefined) return undefined
  const many = Number(/\b[23]\b/.exec(said)?.[0] ?? 1)
  const start = place < 0 ? parts - many : place
  return { from: { share: start / parts, ms: 0 }, to: { share: (start + many) / parts, ms: 0 } }
}

/** "The first 10 minutes", "last hour", "the second hour" */
export function edgeNamed(said: string, [duration]: Duration[]): Span | undefined {
  const place = ordinalIn(said)
  if (place === undefined || !duration) return undefined
  const { ms } = duration
  if (place < 0) return { from: { share: 1, ms: -ms }, to: END }
  return { from: pointAt(place * ms), to: pointAt((place + 1) * ms) }
}
