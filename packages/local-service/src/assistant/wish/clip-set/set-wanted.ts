import type { ClipSet } from '@kavrix/service-records'

import { isLength, type MarkedPassage, type Reading } from '../../../requests/index.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import { newestOf } from '../clips-spoken-of/present.ts'
import { isOfWholeClips } from '../clips-spoken-of/whole-clips.ts'
import type { Facts } from '../facts.ts'
import { type NamedClips, withNames } from '../named-clips/clip-names.ts'
import { placesAbout } from '../named-clips/clips-about.ts'
import { namesPlace, placesNamed, placesOfAll, tellsApart } from '../named-clips/named-clips.ts'
import { type Latest, wantsOthers, type Wish } from '../wish.ts'
import { BACK, calledBack, isAsWanted, namedBack } from './called-back.ts'
import { changeUndone, OTHERS } from './change-undone.ts'
import { allIn, type Clips, clipsKnown, goneIn, setWith } from './clips-gone.ts'

/** "Delete it" */
const POINTING_OUT = /\b(?:it|that|this|them|these|those|all|both|every\w*|each|others?|rest)\b/i
/** Whoever keeps some clips, and none else */
const EXCLUDING =
  /\b(?:only|just|rest|others?|but|except|enough|too many|fewer|go|drop|delete|remove|throw|bin|lose|rid|away|out|nothing|alone)\b/i
/** What a tool does to a whole clip, and not to something in it */
const WHOLE = new Set(['delete', 'cut', 'sequence', 'join'])

/** "The 12 second one" tells which version is meant, and wants none to be as long. */
const isOfVersion = ({ text }: Reading, { start, text: words }: MarkedPassage): boolean =>
  /^ (?:long )?(?:one|version|clip)\b/i.test(text.slice(start + words.length))

const namesIn = (said: Reading, isStaying: boolean): string[] =>
  said.passages.flatMap((each) =>
    each.mark !== 'further' &&
    isKept(said, each) === isStaying &&
    (tellsApart(each.text) || namesPlace(each.text))
      ? each.text
      : [],
  )

/**
 * "That's a boy who stutters. Take him out": where a message names no clip, what else it says tells which one
 * it means, or else the one that was spoken of, or came, last.
 */
function placesTold(said: Reading, there: Wish, here: NamedClips): number[] {
  const kept = said.passages.filter((each) => isKept(said, each))
  const text = kept.reduce((left, each) => left.replace(each.text, ' '), said.text)
  const about = placesAbout(text, here)
  const near = there.spokenOf ?? newestOf(there)
  const nearest = near.filter((at) => about.includes(at))
  return [nearest, about, near].find(({ length }) => length === 1) ?? []
}

const ONE_OUT = /\b(?:him|her|it|that|this)\b/i
/** Who leaves some clips as they are throws no others away but those that they speak of. */
const OF_REST =
  /\b(?:only|just|all|every\w*|others?|rest|too many|fewer|enough|except|but|apart)\b/i

/** The places of the clips that a message takes out by what they are about: "we can do without the cakes" */
const placesRefused = (said: Reading, here: NamedClips): number[] =>
  isOfWholeClips(said) && said.passages.some(({ mark }) => mark === 'unwanted')
    ? placesOfAll(namesIn(said, false), here)
    : []

/** "I'd like to keep the sea" may say nothing of the others. */
export const mayKeepAll = ({ said }: Pick<Latest, 'said'>): boolean =>
  said.passages.length > 0 &&
  said.passages.every((each) => isKept(said, each)) &&
  !EXCLUDING.test(said.text)

/** Nobody can tell which clips are meant: of those that are there, or of those that went. */
export type Unknown = 'there' | 'gone'

/** What there is when a message speaks of a set of clips */
type Told = { there: Wish; said: Reading; clips: Clips; facts: Facts }

/** The set once a message has called clips back, or has undone a change */
function withBack({ there, said, clips, facts }: Told, isOut: boolean) {
  const { text, subjects, passages } = said
  const { set, earlier } = clips
  // Each order is read by itself: nobody can tell here what is to go, and what to come.
  if (isOut && namesIn(said, false).length > 1) return 'there'
  // What only points at a clip that is there names none that went.
  const isWanted = ({ mark, text: words }: MarkedPassage): boolean =>
    mark !== 'unwanted' && mark !== 'length' && text.includes(words)
  const wanted = namesIn({ ...said, passages: passages.filter(isWanted) }, false)
  const order =
    wanted.length > 0 ? namedBack(wanted, text, clips, facts) : changeUndone(said, clips, facts)
  // Who misses clips of which none has gone has them all.
  if (!order && subjects.includes('back')) return earlier.length > 0 ? 'gone' : set
  if (!order) return undefined
  if (Array.isArray(order)) return order
  const isInstead = order.isInstead === true && !there.isNamingGone
  return isInstead && isAsWanted(text, order.back ?? [], clips, facts)
    ? set
    : setWith(clips, { ...order, isInstead })
}

/** What a message that takes clips out says of those that went before: some of them may be meant to stay */
function goneNamed({ there, said, clips, facts }: Told) {
  const here = withNames(there.results!, facts)
  const goneBy = (words: string): ClipSet =>
    placesNamed(words, here).length > 0 ? [] : calledBack(words, clips, facts).ids
  const names = namesIn(said, false).map(goneBy)
  const gone = names.flat()
  // "Only the two about the jars, the other four should stay", once all went
  const others =
    gone.length > 0 ? (goneIn(clips).at(-1) ?? []).filter((id) => !gone.includes(id)) : []
  const back = namesIn(said, true).flatMap((words) =>
    OTHERS.test(words) && others.length > 0 ? others : goneBy(words),
  )
  return { back, isAllGone: names.length > 0 && names.every(({ length }) => length > 0) }
}

/** The set once a message has taken clips out */
function withoutThose(told: Told, spoken: Latest['spoken']): ClipSet | Unknown {
  const { there, said, clips, facts } = told
  const { set } = clips
  const { text, passages } = said
  const here = withNames(there.results!, facts)
  const names = namesIn(said, false)
  const isLeaving = passages.some((each) => isKept(said, each))
  const withoutPlaces = (places: number[]): ClipSet | Unknown =>
    places.length > 0 ? setWith(clips, { out: places.map((at) => set[at]!) }) : 'there'
  const { back, isAllGone } = goneNamed(told)
  if (names.length === 0 && isLeaving && ONE_OUT.test(text) && !OF_REST.test(text))
    return withoutPlaces(placesTold(said, there, here))
  // Of a single one, nobody can keep some.
  if ((set.length <= 1 && isLeaving) || back.length > 0) return setWith(clips, { back })
  // What went before needs not go.
  if (isAllGone) return set
  // "Only one, I don't need two" points at none.
  const isPointing = POINTING_OUT.test(text) || passages.length > 0
  // "Throw the others out", where none was named before
  const isOfOthers = spoken.count === set.length && names.some((words) => OTHERS.test(words))
  if ((!isPointing || isOfOthers) && set.length > 1) return 'there'
  const isOfAll = set.length === 1 || spoken.count === set.length
  const meant = isOfAll ? [...set.keys()] : newestOf(there)
  const out = spoken.isOfSome ? spoken.places.slice(-spoken.count) : meant
  if (out.length > 0) return withoutPlaces(out)
  const refused = placesRefused(said, here)
  // "Only the cake", which none tells, throws nothing away.
  const isOfKeeping = OF_REST.test(text) && isLeaving
  return withoutPlaces(refused.length > 0 || isOfKeeping ? refused : placesTold(said, there, here))
}

/**
 * The clips that a message wants the set to be from now on, where nothing has to be made for it: some are
 * taken out, or come back. Nothing where it wants anything else.
 */
export function setWanted(
  there: Wish,
  { said, spoken }: Latest,
  facts: Facts,
): ClipSet | Unknown | undefined {
  const { acts, subjects, passages, text } = said
  if (!there.results || passages.some((each) => isLength(each) && !isOfVersion(said, each)))
    return undefined
  const clips = clipsKnown(there, facts)
  // "Too many now, keep the first two"
  const isOfKept =
    passages.length > 0 && /\bkeep\b/i.test(text) && passages.every(({ mark }) => mark === 'kept')
  const all = said.looks.aspect ? [] : allIn(text, clips)
  if (all.length > 0) return setWith(clips, { back: all })
  const isOfTool =
    (acts.includes('tool') || (isOfKept && !wantsOthers(said))) &&
    subjects.every((each) => WHOLE.has(each) || each === 'back')
  // "The queue is missing, put that back" speaks of what is said, and of no clip.
  const isOfWords = subjects.includes('cut') && passages.every(({ mark }) => mark !== 'results')
  // "Take him out and leave her as she was" brings nobody back.
  const isLeaving = subjects.includes('delete') && passages.some((each) => isKept(said, each))
  const isBack = !isLeaving && (subjects.includes('back') || (BACK.test(text) && !isOfWords))
  if (!isOfTool && !isBack) return undefined
  if (subjects.includes('sequence')) return undefined
  const isOut = isOfTool && (isOfKept || subjects.includes('delete'))
  const told = { there, said, clips, facts }
  if (isBack) return withBack(told, isOut)
  return isOut ? withoutThose(told, spoken) : undefined
}
