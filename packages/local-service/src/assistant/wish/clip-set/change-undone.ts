import { isDeepStrictEqual } from 'node:util'

import type { ClipSet } from '@kavrix/service-records'

import { countNamed, type Reading, shapeIn } from '../../../requests/index.ts'
import { ALL } from '../clips-spoken-of/clips-meant.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { AS_WELL, INSTEAD } from './called-back.ts'
import { type Clips, goneIn } from './clips-gone.ts'

/** "I want my other two back" */
export const OTHERS = /\b(?:others?|rest)\b/i
const SEVERAL = /\b(?:ones|clips|them|those|they)\b/i
const UNDO = /\b(?:undo|revert|back to|go(?:ing)? back|as it was|how it was|before)\b/i
/** Whatever came since goes, too. */
const AT_START = /\b(?:start|beginning|originally|initial(?:ly)?)\b/i
const AT_FIRST = /\b(?:first|start|beginning|originals?|originally|initial(?:ly)?)\b/i

const countIn = (text: string): number | undefined =>
  countNamed(text.replaceAll(/\bones?\b/gi, ''), NaN)

type Look = Reading['looks']['aspect']

/** "Back to the three I had at the start"; who only wants clips back loses none by it. */
function earlierSetIn(
  text: string,
  look: Look,
  set: ClipSet,
  earlier: ClipSet[],
  facts: Facts,
): ClipSet | undefined {
  const missingIn = (each: ClipSet): ClipSet => each.filter((id) => !set.includes(id))
  // "Undo that as well", once something was undone, goes further back.
  const present = earlier.findIndex((each) => isDeepStrictEqual(each, set))
  const before = present > 0 && AS_WELL.test(text) ? earlier.slice(0, present) : earlier
  const sets = UNDO.test(text) ? before : before.filter((each) => missingIn(each).length > 0)
  const count = countIn(text)
  const most = Math.max(...sets.map(({ length }) => length))
  const isMeant = (each: ClipSet): boolean =>
    count === undefined
      ? // "Undo the square thing"
        facts.resultsOf(missingIn(each)).shapes.every((shape) => shape !== look) &&
        each.length >= (ALL.test(text) ? most : SEVERAL.test(text) ? 2 : 0)
      : each.length === count
  const counted = sets.filter(isMeant)
  const meant = counted.length > 0 ? counted : sets
  return AT_FIRST.test(text) ? meant[0] : meant.at(-1)
}

/** "Put it back", "undo": what the last change took away, and what came for it goes. */
export function changeUndone({ text, looks }: Reading, clips: Clips, facts: Facts) {
  const { set, sets, earlier } = clips
  const { titles, projectIds } = facts.resultsOf(earlier)
  // "Nobody will forgive me for the swans, so put that one back", of two that went
  const last = goneIn(clips).at(-1) ?? []
  const told =
    last.length > 1 && /\bone back\b/i.test(text)
      ? placesAbout(text, withNames(facts.resultsOf(last), facts))
      : []

  if (told.length === 1) return { back: [last[told[0]!]!] }
  const titled = placesAbout(text, { titles }).slice(-1)
  if (titled.length > 0)
    return { back: titled.map((at) => projectIds[at]!), isInstead: INSTEAD.test(text) }
  // "Bring them back", once one went after the other
  const gone = [...new Set(goneIn(clips).flat())]
  const isOfBoth = /\b(?:both|them|those|these)\b/i.test(text) && gone.length === 2
  if (isOfBoth && !UNDO.test(text) && goneIn(clips).at(-1)!.length === 1) return { back: gone }
  const meant = earlierSetIn(text, looks.aspect ?? shapeIn(text), set, sets.slice(0, -1), facts)
  if (!meant) return undefined
  const back = meant.filter((id) => !set.includes(id))
  // "Back to the three I had" wants no others; whoever undoes a change keeps what came besides.
  const isExact = AT_START.test(text) || (UNDO.test(text) && countIn(text) === meant.length)
  return back.length === 0 || isExact
    ? meant
    : { back, isInstead: UNDO.test(text) || !(AS_WELL.test(text) || OTHERS.test(text)) }
}
