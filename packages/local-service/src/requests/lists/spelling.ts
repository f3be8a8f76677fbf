import type { Present } from '@kavrix/request-reader'

import { partListsIn } from './lists.ts'
import { LINK } from './span-rules.ts'
import { inClocks } from './time-spellings.ts'
import { clockOf, timesIn } from './times.ts'

/** What stands between the two times of "12:00 - 12:45", where words are nothing else */
function linkIn(text: string): string | undefined {
  const [first, second, ...others] = timesIn(text)
  const isWhole = first?.start === 0 && second?.end === text.length && others.length === 0
  if (!isWhole || first.kind === 'length') return undefined
  return LINK.exec(text.slice(first.end, second.start))?.[0]
}

/**
 * With times as clocks show them, in whatever way they are written, and a single part as "12:00 to 12:45". Only
 * in a first message does it matter what stands between its times.
 */
export function withTimesSpelt(message: string, { state }: Present): string {
  const text = inClocks(message)
  const [list, ...others] = partListsIn(text)
  const [part, ...further] = list?.parts ?? []
  if (!part || others.length > 0 || further.length > 0) return text
  const { start, end, from, to } = part
  const between = linkIn(text.slice(start, end))
  // "Start at 5:00 and end it at 6:00" tells more than where these are.
  if (!between || /\p{L}\P{L}+\p{L}/u.test(between)) return text
  const link = state === 'none' ? ' to ' : between
  return text.slice(0, start) + clockOf(from.ms) + link + clockOf(to.ms) + text.slice(end)
}
