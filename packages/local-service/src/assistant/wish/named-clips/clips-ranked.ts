import { countNamed } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { inOrder, isOfSeveral } from './clips-about.ts'

type Order = (clips: NamedClips) => number[] | undefined

const RANKS: [RegExp, Order][] = [
  [/\blong(?:er|est)?\b/i, ({ lengthsMs }) => lengthsMs],
  [/\bshort(?:er|est)?\b/i, ({ lengthsMs }) => lengthsMs?.map((each) => -each)],
  [/\b(?:best|better|strongest)\b|\btop (?=\d)/i, ({ scores }) => scores],
  [/\b(?:worst|weakest|boring|dull)\b/i, ({ scores }) => scores?.map((each) => -each)],
]

/** "The long ones" are several, but at most half, and far from the next one. */
function countApart(values: number[]): number {
  const gaps = values
    .slice(2, Math.floor(values.length / 2) + 1)
    .map((next, at) => values[at + 1]! - next)
  return gaps.length > 0 ? 2 + gaps.indexOf(Math.max(...gaps)) : 1
}

const NOTICEABLE = 0.1

/** "The longest", "the best 3": none where several are alike. */
export function rankedIn(words: string, among: number[], clips: NamedClips): number[] {
  const [, orderOf] = RANKS.find(([name]) => name.test(words)) ?? []
  const values = orderOf?.(clips)
  if (values?.length !== clips.titles.length) return []
  const order = among.toSorted((one, other) => values[other]! - values[one]!)
  const apart = isOfSeveral(words) ? countApart(order.map((at) => values[at]!)) : 1
  const count = countNamed(words) ?? apart
  // "The short one" is clearly shorter, and "the shortest" may be so by a little.
  const [last, next] = [values[order[count - 1]!]!, values[order[count]!] ?? 0]
  const least = /\b(?:long|short)(?:er)?\b/i.test(words) ? NOTICEABLE * Math.abs(last) : 0
  const isClear = last !== next && Math.abs(last - next) >= least
  return isClear ? inOrder(order.slice(0, count)) : []
}
