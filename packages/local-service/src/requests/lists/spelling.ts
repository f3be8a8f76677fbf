import type { Present } from '@kavrix/request-reader'

import { partListsIn } from './lists.ts'
import { clockOf } from './places.ts'
import { linkIn } from './spans.ts'

/**
 * With a single part of a film as "12:00 to 12:45", in whatever way its times are written. Only in a
 * first message does it matter what stands between them.
 */
export function withPartSpelt(text: string, { state }: Present): string {
  const [list, ...others] = partListsIn(text)
  const [part, ...further] = list?.parts ?? []
  if (!part || others.length > 0 || further.length > 0) return text
  const { start, end, from, to } = part
  const between = linkIn(text.slice(start, end))
  if (!between) return text
  const link = state === 'none' ? ' to ' : between
  return text.slice(0, start) + clockOf(from.ms) + link + clockOf(to.ms) + text.slice(end)
}
