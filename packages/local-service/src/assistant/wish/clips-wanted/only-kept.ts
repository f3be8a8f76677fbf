import { type MarkedPassage, shapeIn } from '../../../requests/index.ts'
import { arranged } from '../clip-set/arranged.ts'
import { REST } from '../clips-spoken-of/clips-meant.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import { isOfClip } from '../marked.ts'
import { placesTelling } from '../named-clips/clips-about.ts'
import { OLD, OTHERS } from '../named-clips/clips-grouped.ts'
import { tellingIn } from '../named-clips/telling-words.ts'
import type { Latest, Wish } from '../wish.ts'
import { namesSaidIn } from './named/names-said.ts'

/** "Keep the goat one" alone throws none away. */
const ALONE =
  /\b(?:only|just|nothing but|except|apart from|besides|rest|others?|else|everything|all|enough|too many)\b/i

/** "Keep only the goat and the two wide ones": where it is known which these are, just the others go. */
export function withOnlyKept(there: Wish, latest: Latest, facts: Facts): Wish | undefined {
  const { said } = latest
  const { passages, subjects, looks } = said
  const isOfShape = ({ text }: MarkedPassage): boolean => shapeIn(text) === looks.aspect
  const isOfLook = looks.length !== undefined || (looks.aspect && !passages.some(isOfShape))
  if (
    !ALONE.test(said.text) ||
    !subjects.includes('delete') ||
    isOfLook ||
    !passages.every(isOfClip)
  )
    return undefined
  const clips = presentOf(there, facts)
  const { names, places } = namesSaidIn(said, clips)
  const kept = names.filter((each) => isKept(said, each))
  // "Old ones out, I only need the goat": whatever is old and not named goes, too.
  const isOld = (name: string): boolean => OLD.test(name) && tellingIn(name).length === 0
  const isOther = ({ text, start }: MarkedPassage): boolean =>
    OTHERS.test(text) || isOld(text) || said.text.slice(start).search(REST) === 0
  const isOfOthers = names.every((each) => kept.includes(each) || isOther(each))
  const isKnown = kept.every((each) => places.get(each)!.length > 0 && !isOther(each))
  if (kept.length === 0 || !isOfOthers || !isKnown) return undefined
  // "The letter one" may be there wide and upright, and none of these is said to go.
  const { titles, topics = [] } = clips
  const versionsOf = (at: number): number[] =>
    [...titles.keys()].filter(
      (each) => titles[each] === titles[at] || (topics[at] && topics[each] === topics[at]),
    )
  const isOfStory = ({ text }: MarkedPassage): boolean =>
    tellingIn(text).length > 0 && shapeIn(text) === undefined
  const staying = new Set(
    kept.flatMap((each) =>
      places.get(each)!.flatMap((at) => (isOfStory(each) ? versionsOf(at) : at)),
    ),
  )
  // Of what nothing marks, somebody may still want to keep a clip that is called so.
  const besides = names.reduce((left, { text }) => left.replace(text, ' '), said.text)
  if (placesTelling(besides, { titles, topics }).some((at) => !staying.has(at))) return undefined
  const set = there.results!.projectIds.filter((_, at) => staying.has(at))
  return {
    ...arranged(there, set, facts),
    latest: { ...latest, acts: ['tool'], isChange: false },
  }
}
