import { countNamed, isLength, type Reading, resultsNamed } from '../requests/index.ts'
import { type ClipSet, formerAt, withBack } from './clip-set.ts'
import { newestOf } from './later-message/present.ts'
import { calledBy, titledBy } from './named-clips.ts'
import { type Facts, type Latest, wantsOthers, type Wish } from './wish.ts'

/** "Bring the wedding back", but not "the back row" */
const BACK =
  /\b(?:bring|put|get|give|want|have|take|need|like|go|add)\b[^.!?]*\bback\b|\b(?:restore|return|undo)\b/i
/** "And the first one as well" */
const AS_WELL = /\b(?:keep|also|too|as well|both|beside)\b/i
const SEVERAL = /\b(?:ones|clips|them|those|they)\b/i
/** "Get rid of one" may mean any. */
const ANY = /^one(?: of (?:them|these|those))?$/i
const AT_FIRST = /\b(?:first|start|beginning|originals?|originally|initial(?:ly)?)\b/i
/** "Back to the three I had at the start" */
function earlierSetIn({ text }: Reading, sets: ClipSet[]): ClipSet | undefined {
  const count = countNamed(text.replaceAll(/\bones?\b/gi, ''), NaN)
  const isMeant = ({ length }: ClipSet): boolean =>
    count === undefined ? !SEVERAL.test(text) || length > 1 : length === count
  const counted = sets.filter(isMeant)
  const meant = counted.length > 0 ? counted : sets
  return AT_FIRST.test(text) ? meant[0] : meant.at(-1)
}

/** What a tool does to a whole clip, and not to something in it */
const WHOLE = new Set(['delete', 'cut', 'sequence', 'join'])

/**
 * The clips that a message wants the set to be from now on, where nothing has to be made for it: some are
 * taken out, or come back. Nothing where it wants anything else.
 */
export function setWanted(
  there: Wish,
  { said, spoken }: Latest,
  facts: Facts,
): ClipSet | 'unknown' | undefined {
  const { acts, subjects, passages, text } = said
  const isOfTool = acts.includes('tool') && subjects.every((each) => WHOLE.has(each))
  const isOut = isOfTool && subjects.includes('delete')
  const isBack = subjects.includes('back') || BACK.test(text)
  if (!there.results || passages.some(isLength) || !(isBack || isOfTool)) return undefined

  const { projectIds: set, titles } = there.results
  const earlierSets = (there.sets ?? []).map((each) => facts.resultsOf(each).projectIds)
  const sets = [...earlierSets, set]
  const earlier = Object.keys(there.makings ?? {}).filter((id) => !set.includes(id))
  const names = passages.filter(({ mark }) => mark !== 'kept')
  /** Of what is called alike, the one of the set is meant, unless somebody wants it back. */
  const earlierBy = (words: string): ClipSet =>
    !isBack && calledBy(words, set, facts).length > 0
      ? []
      : calledBy(words, earlier, facts).slice(-1)
  const named = names.flatMap((each) => earlierBy(each.text))
  const byName = named.length > 0 || !isBack ? named : titledBy(text, earlier, facts).slice(-1)
  const isOfPlace = byName.length === 0 && isBack && !isOut && names.length > 0
  const back = isOfPlace ? spoken.places.flatMap((place) => formerAt(sets, place)) : byName
  if (back.length > 0) {
    const out = names.flatMap(({ mark, text: words }) =>
      (isOut || mark === 'unwanted') && earlierBy(words).length === 0
        ? resultsNamed(words, titles).map((at) => set[at]!)
        : [],
    )
    const isBeside = out.length > 0 || AS_WELL.test(text)
    return back
      .reduce<ClipSet>((next, id) => withBack([...earlierSets, next], id, isBeside), set)
      .filter((id) => !out.includes(id))
  }
  if (wantsOthers(said)) return undefined
  if (subjects.includes('back')) return earlierSetIn(said, earlierSets)
  if (!isOut) return undefined
  if (names.length > 0 && names.every((each) => ANY.test(each.text))) return 'unknown'
  const quoted = names.length === 0 ? titledBy(text, set, facts) : []
  const places = spoken.isOfSome ? spoken.places.slice(-spoken.count) : newestOf(there)
  const out = quoted.length === 1 ? quoted : places.map((at) => set[at]!)
  const left = set.filter((id) => !out.includes(id))
  // Whoever throws all of them away does so by hand.
  const isAll = left.length === 0 || set.length === 1
  return isAll ? undefined : left.length < set.length ? left : 'unknown'
}
