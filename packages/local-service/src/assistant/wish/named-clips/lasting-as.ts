import { msNamed } from '../../../requests/index.ts'

/** "The 7 second one" */
export const LASTING = /\b\d+(?:\.\d+)?[ -]?(?:s|secs?|seconds?|m|mins?|minutes?)\b/i
/** So many times as far from a length that is named, no other clip is meant by it. */
const FURTHER = 2
/** Logarithms of how many times as long one is as another */
const [FARTHEST, NEARLY_AS_LONG] = [0.2, 0.05]

/** Those that last about as long as some words name, where no others do. */
export function lastingAs(length: string, among: number[], lengthsMs: number[] = []): number[] {
  const ms = msNamed(length, 0) ?? 0
  const apart = (at: number): number => Math.abs(Math.log((lengthsMs[at] ?? 0) / ms))
  const order = among.toSorted((one, other) => apart(one) - apart(other))
  const [nearest, next] = order.map(apart)
  if (nearest === undefined || !(nearest < FARTHEST)) return []
  const alike = order.filter((at) => apart(at) - nearest < NEARLY_AS_LONG)
  return alike.length > 1 || (next ?? Infinity) > FURTHER * nearest
    ? among.filter((at) => alike.includes(at))
    : []
}
