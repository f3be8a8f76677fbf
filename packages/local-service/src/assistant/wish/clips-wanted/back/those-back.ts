import type { Reading } from '../../../../requests/index.ts'
import { MENTIONED } from '../../clips-spoken-of/clips-spoken-of.ts'
import { presentOf, type PresentPlan } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { placesNamed } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import type { Wish } from '../../wish.ts'
import { namesSaidIn } from '../named/names-said.ts'
import { isOrder, type Said } from '../named/parts-said.ts'

const CLAUSES = /(?<=[.,;:!?]\s+)(?=\S)/
const POINTING = /\b(?:it|that|them|those|these|they)\b/i
const RETURNING = /\b(?:back|undo|restore|revert)\b/i

/** What a message points at when it wants clips as they were, and what it says of these */
export type Those = { ids: string[]; words: string }

/** A name of clips that are there, with their places */
type Name = { text: string; places: number[] }

/** "The long one was better upright": what nothing marks may call a clip, too. */
export const mentionedIn = (text: string, clips: PresentPlan): Name[] =>
  (text.match(MENTIONED) ?? [])
    .map((words) => ({ text: words, places: placesNamed(words, clips) }))
    .filter(({ places }) => places.length > 0 && places.length < clips.titles.length)

/**
 * "The wide ones look rubbish, put them back how they were": clips that are there, called by their places or shapes before
 * "them". Nothing where what they tell names them, or nothing does.
 */
export function thoseBack(
  part: Said,
  parts: Said[],
  said: Reading,
  there: Wish,
  facts: Facts,
): Those | undefined {
  const clips = presentOf(there, facts)
  const { names, places } = namesSaidIn(said, clips)
  const before = parts.slice(0, parts.indexOf(part))
  const told = before.slice(before.findLastIndex(isOrder) + 1)
  const text = [...told, part].map(({ read }) => read.text).join('')
  const start = said.text.indexOf(text)
  const clauses = part.read.text.split(CLAUSES)
  const order = clauses.findLast((each) => RETURNING.test(each) && POINTING.test(each))
  if (start < 0 || !order) return undefined
  const end = said.text.indexOf(order, start)
  const isAt = (each: { start: number }, from: number, to: number): boolean =>
    each.start >= from && each.start < to
  const marked = names
    .filter((each) => isAt(each, start, end) && places.get(each)!.length > 0)
    .map((each): Name => ({ text: each.text, places: places.get(each)! }))
  const own = marked.length > 0 ? marked : mentionedIn(said.text.slice(start, end), clips)
  const isNamed = names.some(
    (each) => isAt(each, end, end + order.length) && !POINTING.test(each.text),
  )
  if (own.length === 0 || isNamed || own.some((each) => tellingIn(each.text).length > 0))
    return undefined
  const ids = own.flatMap((each) => each.places.map((at) => there.results!.projectIds[at]!))
  const words = own.reduce((left, each) => left.replace(each.text, ' '), text)
  return { ids: [...new Set(ids)], words: `${words} as they were` }
}
