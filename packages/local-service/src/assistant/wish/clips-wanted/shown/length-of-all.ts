import { askedOf, withPlanLines } from '../../../../requests/index.ts'
import type { Wish } from '../../wish.ts'
import type { Entry } from '../there/planned-clips.ts'
import { isTold } from '../there/planned.ts'

/**
 * How long the new clips of an open plan are to be is told once where it holds for all, and else of each for which it
 * does.
 */
export function withLengthOfAll(wish: Wish, entries: Entry[]): { wish: Wish; entries: Entry[] } {
  const known = entries.filter(
    ({ becomes, told }) => becomes === 'new' && told !== undefined && isTold(told),
  )
  const lengths = new Set(known.map(({ lasting }) => lasting))
  const [ofAll] = lengths.size === 1 ? lengths : []
  const isNew = entries.every(({ projectId }) => projectId === undefined)
  const isSaid = (ofAll && isNew) || askedOf(wish.request).length
  if (wish.isDone || !isSaid || known.length === 0) return { wish, entries }
  const request = withPlanLines(wish.request, [['Lasting', ofAll ?? 'as told']])
  const withoutOwn = entries.map((entry): Entry => ({
    ...entry,
    lasting: entry.lasting === ofAll ? undefined : entry.lasting,
  }))
  return { wish: { ...wish, request }, entries: ofAll ? withoutOwn : entries }
}
