import type { MarkedPassage } from '../../../requests/index.ts'
import { arranged } from '../clip-set/arranged.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isOfClip } from '../marked.ts'
import type { Latest, Wish } from '../wish.ts'
import { namesSaidIn } from './named/names-said.ts'

const SWAPPING = /\b(?:swap|switch|exchange|reverse|flip|turn)\w*\b/i
const PAIR =
  /\b(?:swap|switch|exchange|flip) (?:clips? |numbers? )?\d+ (?:and|with) \d+\W*(?:please|pls|around|over)?\W*$/i
/** "The goat should be first" */
const FIRST = /^ (?:\p{L}+ ){0,3}first\b/iu

/** "Swap the goat and the cow": two clips that are there change places, and none goes. */
export function withPlacesSwapped(there: Wish, latest: Latest, facts: Facts): Wish | undefined {
  const { said } = latest
  const { text, passages, subjects, acts } = said
  const isOfOrder = subjects.includes('sequence')
  const isPair = PAIR.test(text)
  const isSwap = isOfOrder || acts.includes('others') || isPair
  if (!SWAPPING.test(text) || !isSwap || !passages.every(isOfClip)) return undefined
  const { names, places } = namesSaidIn(said, presentOf(there, facts))
  // "Switch 1 and 4", but not "swap 1 and 4 for others"
  const isOfPair = names.length > 1 || isPair
  const set = there.results!.projectIds
  const named = [...new Set(names.flatMap((each) => places.get(each)!))]
  // "Swap the first two" wants others, and "swap the order" of two can only mean these.
  const [one, other, ...more] = isOfOrder && set.length === 2 ? [0, 1] : named
  if (other === undefined || more.length > 0 || !(isOfOrder || isOfPair)) return undefined
  const swapped = set.with(one!, set[other]!).with(other, set[one!]!)
  const isFirst = (each: MarkedPassage): boolean =>
    FIRST.test(text.slice(each.start + each.text.length))
  const first = names.filter(isFirst).flatMap((each) => places.get(each)!.map((at) => set[at]!))
  return {
    ...arranged(there, [...new Set([...first, ...swapped])], facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}
