import { type ClipSet, withBack } from '@kavrix/service-records'

import { earlierIn } from '../clip-set/clips-gone.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { placesAbout, placesTelling } from '../named-clips/clips-about.ts'
import type { Wish } from '../wish.ts'

/** "Where is the goat one?", "what happened to the goat clip?", "is the goat one gone?" */
const ASKING =
  /^\W*(?:(?:and|but|so|ok(?:ay)?|hey|hi|hm+|wait|oh)\b\W*)*(?:where(?:['’]?s| is| are| did| has)|what(?:['’]?s| has)? happened (?:to|with)|why (?:is|did)|is|did) (?:the|my|our|that) [^.!?,;]*\b(?:one|clip|version)(?: (?:about|with) [^.!?,;]+)?(?: (?:go(?:ne)?|now|missing|disappear(?:ed)?|vanish(?:ed)?))*\W*$/i

/** The clip that went after which a message only asks, and how all stand once it is back */
export function goneAskedFor(
  wish: Wish,
  text: string,
  facts: Facts,
): { id: string; set: ClipSet } | undefined {
  if (!wish.isDone || !wish.results || !ASKING.test(text)) return undefined
  if (placesTelling(text, presentOf(wish, facts)).length > 0) return undefined
  const gone = facts.resultsOf(earlierIn(wish))
  const id = placesAbout(text, withNames(gone, facts))
    .map((at) => gone.projectIds[at]!)
    .at(-1)
  const sets = [...(wish.sets ?? []), wish.results.projectIds]
  return id ? { id, set: withBack(sets, wish.successors ?? {}, id, true) } : undefined
}
