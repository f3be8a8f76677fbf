import { isDeepStrictEqual } from 'node:util'

import {
  countNamed,
  inDigits,
  isLength,
  type MarkedPassage,
  type Reading,
  shapeIn,
} from '../../../requests/index.ts'
import { ALL } from '../named-clips/clips-meant.ts'
import { isKept } from '../named-clips/clips-spoken-of.ts'
import { LASTING, lastingAs } from '../named-clips/lasting-as.ts'
import {
  isOfSeveral,
  type NamedClips,
  namesPlace,
  placesAbout,
  placesCounted,
  placesInTurn,
  placesNamed,
  placesOfAll,
  placesTelling,
  tellingIn,
  tellsApart,
  withNames,
} from '../named-clips/named-clips.ts'
import { newestOf } from '../named-clips/present.ts'
import { isOfWholeClips } from '../named-clips/whole-clips.ts'
import { type Facts, type Latest, type Successors, wantsOthers, type Wish } from '../wish.ts'
import { type ClipSet, formerNamed, setAfter, type SetOrder, successorIn } from './clip-set.ts'

/** "Bring the wedding back", "can I have the first clip again", but not "the back row" */
const BACK =
  /\b(?:bring|put|get|give|want|have|take|need|like|go|add)\b[^.!?]*\bback\b|\b(?:have|want|like|need|see)\b[^.!?]*\b(?:again|from before)\b|\b(?:restore|return|undo)\b/i
/** "No, I want both", "can I have all four" */
const BOTH =
  /\b(?:want|have|keep|need|like|take|get|give|use)\b[^.!?]*\b(?:(both)|all (?:of )?(?:the )?(\w+))(?: of them)?\W*$/i
/** "And the first one as well", but not "too short" */
const AS_WELL = /\b(?:keep|also|too(?! (?!please)\w)|as well|both|beside)\b/i
/** What somebody wants in the place of what there is now */
const INSTEAD =
  /\b(?:instead|rather|undo|revert|back to|how|as (?:it|they) (?:was|were)|olde?r?|originals?|previous|earlier|versions?|better|before)\b/i
/** "Put that back", but not "bring that one with the dog back" */
const POINTING = /\b(?:it|that|this|them|those|these)(?: ones?)? (?:\w+ )?(?:back|again)\b/i
/** "I want my other two back" */
const OTHERS = /\b(?:others?|rest)\b/i
/** "Delete it" */
const POINTING_OUT = /\b(?:it|that|this|them|these|those|all|both|every\w*|each|others?|rest)\b/i
/** Whoever keeps some clips, and none else */
const EXCLUDING =
  /\b(?:only|just|rest|others?|but|except|enough|too many|fewer|go|drop|delete|remove|throw|bin|lose|rid|away|out|nothing|alone)\b/i
const COMPARED = /\bthe (long|short)(?:er)? (?:[\p{L}'’-]+ ){0,3}?(?:one|version|clip)\b/iu
const OLD = /\b(?:old|older|original|previous|earlier)\b/i
const SEVERAL = /\b(?:ones|clips|them|those|they)\b/i
const UNDO = /\b(?:undo|revert|back to|go(?:ing)? back|as it was|how it was|before)\b/i
/** Whatever came since goes, too. */
const AT_START = /\b(?:start|beginning|originally|initial(?:ly)?)\b/i
const AT_FIRST = /\b(?:first|start|beginning|originals?|originally|initial(?:ly)?)\b/i
/** What a tool does to a whole clip, and not to something in it */
const WHOLE = new Set(['delete', 'cut', 'sequence', 'join'])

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

/** Whatever was made and is not in the set, in the order in which it was made */
export const earlierIn = ({ makings = {}, results }: Wish): ClipSet =>
  Object.keys(makings).filter((id) => !results?.projectIds.includes(id))

type Clips = {
  set: ClipSet
  sets: ClipSet[]
  earlier: ClipSet
  /** All of them, in the order in which they were made */
  all: ClipSet
  successors: Successors
}

/** Who wants more clips than there are, and has had so many, wants those that went last beside what came for them. */
function allIn(text: string, { set, sets, successors }: Clips): ClipSet {
  const [, both, all = ''] = BOTH.exec(text) ?? []
  const gone = sets.at(-2)?.filter((id) => !set.includes(id)) ?? []
  const next = gone.filter((id) => successorIn(set, successors, id))
  const count = both ? 2 : countNamed(all, NaN)
  const isMeant = both ? gone.length + next.length === count : gone.length + set.length === count
  return isMeant ? gone : []
}

/** What each change took away that is not there, the latest last */
const goneIn = ({ set, sets }: Clips): ClipSet[] =>
  sets.map((each) => each.filter((id) => !set.includes(id))).filter(({ length }) => length > 0)

/** Of the versions of a clip that all tell what somebody names, the one that went last */
function latestOf(id: string, telling: ClipSet, clips: Clips): string {
  const next = clips.successors[id]
  const isVersion = next !== undefined && !clips.set.includes(next) && telling.includes(next)
  return isVersion ? latestOf(next, telling, clips) : id
}

/** "The 12 second one" tells which version is meant, and wants none to be as long. */
const isOfVersion = ({ text }: Reading, { start, text: words }: MarkedPassage): boolean =>
  /^ (?:long )?(?:one|version|clip)\b/i.test(text.slice(start + words.length))

/** Of all that a clip has been, the one that lasts as long as somebody says */
function versionLasting(id: string, text: string, clips: Clips, facts: Facts): string {
  const [length] = LASTING.exec(inDigits(text)) ?? []
  const lastOf = (each: string): string => {
    const next = clips.successors[each]
    return next === undefined ? each : lastOf(next)
  }
  const versions = facts.resultsOf(clips.all.filter((each) => lastOf(each) === lastOf(id)))
  const places = length ? lastingAs(length, [...versions.titles.keys()], versions.lengthsMs) : []
  return places.length === 1 ? versions.projectIds[places[0]!]! : id
}

type Called = { ids: ClipSet; /** What came in its place is called so, too. */ isThere: boolean }

/** The earlier clips that a name means: of one that is still there, what it was before. */
function calledBack(words: string, clips: Clips, facts: Facts): Called {
  const { set, sets, earlier, successors } = clips
  const all = withNames(facts.resultsOf([...set, ...earlier]), facts)
  const known = { ...all, areVersions: true }
  const idsOf = (places: number[]): ClipSet => places.map((at) => known.projectIds[at]!)
  const isGone = (id: string): boolean => !set.includes(id)
  if (!tellsApart(words)) {
    // Whoever was asked which one they want back chooses it by a number that no clip has now.
    const chosen = idsOf(placesCounted(words, known.titles.length)).filter(isGone)
    const former = formerNamed(sets, words)
    return { ids: former.length > 0 ? former : chosen, isThere: false }
  }
  const telling = idsOf(placesTelling(words, known))
  const among = idsOf(placesNamed(words, known))
  // Where nobody can tell which version is meant, the clip that is there is known.
  const there = withNames(facts.resultsOf(set), facts)
  const named = among.length > 0 ? among : placesNamed(words, there).map((at) => set[at]!)
  const gone = named.filter(isGone).map((id) => latestOf(id, telling, clips))
  const before = named.flatMap((id) => earlier.findLast((each) => successors[each] === id) ?? [])
  const former = gone.length > 0 ? (isOfSeveral(words) ? gone : gone.slice(-1)) : before
  // What is there already needs not come back.
  const ids = former.length > 0 ? former : named
  const isThere = ids.some((id) => telling.includes(successorIn(set, successors, id) ?? ''))
  return { ids: [...new Set(ids)], isThere }
}

const AT_END = /\b(?:last|end|bottom|behind)\b/i

/** "The job first, then the cat": what is named goes in front in that order, or to the end. */
function inOrderOf({ text, passages }: Reading, set: ClipSet, facts: Facts): ClipSet | undefined {
  const clips = withNames(facts.resultsOf(set), facts)
  const marked = passages.filter(({ mark }) => mark === 'results')
  const inTurn = placesInTurn(text, clips)
  const named = new Set(
    inTurn.length > 1 ? inTurn : marked.flatMap((each) => placesNamed(each.text, clips)),
  )
  const [first, ...further] = [...named].map((at) => set[at]!)
  if (!first) return undefined
  const others = set.filter((_, at) => !named.has(at))
  const behind = text.split(marked[0]?.text ?? '').at(-1)!
  const isLast = further.length === 0 && AT_END.test(behind)
  return isLast ? [...others, first] : [first, ...further, ...others]
}

const namesIn = (said: Reading, isStaying: boolean): string[] =>
  said.passages.flatMap((each) =>
    each.mark !== 'further' &&
    isKept(said, each) === isStaying &&
    (tellsApart(each.text) || namesPlace(each.text))
      ? each.text
      : [],
  )

/** "That's better. Bring the dog back": the sentence that calls something back */
const backIn = (text: string): string =>
  text.split(/(?<=[.!?])\s+/).findLast((sentence) => BACK.test(sentence)) ?? text

/** Whether what comes back takes the place of what came for it: "the old one back", "back to how it was" */
export const wantsAsBefore = (text: string): boolean =>
  !AS_WELL.test(text) && INSTEAD.test(backIn(text))

/** What a message does that calls clips back by their names; nothing where one of them may be any. */
function namedBack(
  names: string[],
  text: string,
  clips: Clips,
  facts: Facts,
): SetOrder | undefined {
  // "The candle clip, the 12 second one" names one twice.
  const isOfLength = (words: string): boolean =>
    LASTING.test(inDigits(words)) && !tellingIn(words)[0]
  const telling = names.every(isOfLength) ? names : names.filter((words) => !isOfLength(words))
  const called = telling.map((words) => calledBack(words, clips, facts))
  if (called.some(({ ids }) => ids.length === 0)) return undefined
  // "The boots one has lost its ending, put that back"
  const isAsBefore = POINTING.test(text) && called.every(({ isThere }) => isThere)
  return {
    back: [
      ...new Set(
        called.flatMap(({ ids }) => ids.map((id) => versionLasting(id, text, clips, facts))),
      ),
    ],
    isInstead: (isAsBefore && !AS_WELL.test(text)) || wantsAsBefore(text),
  }
}

/** "The long version again", "the old one", of one that is the long or the old one already */
function isAsWanted(text: string, back: ClipSet, clips: Clips, facts: Facts): boolean {
  const [, length] = COMPARED.exec(text) ?? []
  const isLonger = /\btoo short\b/i.test(text) || length?.toLowerCase() === 'long'
  const isShorter = /\btoo long\b/i.test(text) || length?.toLowerCase() === 'short'
  const step = Number(isLonger) - Number(isShorter)
  const lengthOf = (id: string): number => facts.resultsOf([id]).lengthsMs?.[0] ?? 0
  const isOld = OLD.test(text)
  const { set, all, successors } = clips
  return back.every((id) => {
    const next = successorIn(set, successors, id)
    if (next === undefined) return false
    const isNewer = all.indexOf(id) > all.indexOf(next)
    return (isOld && isNewer) || step * (lengthOf(next) - lengthOf(id)) > 0
  })
}

/** "Put it back", "undo": what the last change took away, and what came for it goes. */
function changeUndone({ text, looks }: Reading, clips: Clips, facts: Facts) {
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
export const mayKeepAll = ({ said }: Latest): boolean =>
  said.passages.length > 0 &&
  said.passages.every((each) => isKept(said, each)) &&
  !EXCLUDING.test(said.text)

/** Nobody can tell which clips are meant: of those that are there, or of those that went. */
export type Unknown = 'there' | 'gone'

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
  const { successors = {}, results } = there
  const { projectIds: set } = results
  const sets = [...(there.sets ?? []).map((each) => facts.resultsOf(each).projectIds), set]
  const earlier = earlierIn(there)
  const clips = { set, sets, earlier, all: Object.keys(there.makings ?? {}), successors }
  const after = (order: SetOrder): ClipSet => setAfter(sets, successors, order)
  // "Too many now, keep the first two"
  const isOfKept =
    passages.length > 0 && /\bkeep\b/i.test(text) && passages.every(({ mark }) => mark === 'kept')
  const all = said.looks.aspect ? [] : allIn(text, clips)
  if (all.length > 0) return after({ back: all })
  const isOfTool =
    (acts.includes('tool') || (isOfKept && !wantsOthers(said))) &&
    subjects.every((each) => WHOLE.has(each) || each === 'back')
  // "The queue is missing, put that back" speaks of what is said, and of no clip.
  const isOfWords = subjects.includes('cut') && passages.every(({ mark }) => mark !== 'results')
  // "Take him out and leave her as she was" brings nobody back.
  const isLeaving = subjects.includes('delete') && passages.some((each) => isKept(said, each))
  const isBack = !isLeaving && (subjects.includes('back') || (BACK.test(text) && !isOfWords))
  if (!isOfTool && !isBack) return undefined

  if (subjects.includes('sequence')) return inOrderOf(said, set, facts)
  const isOut = isOfTool && (isOfKept || subjects.includes('delete'))
  const here = withNames(results, facts)
  const isHere = (words: string): boolean => placesNamed(words, here).length > 0
  const names = namesIn(said, false)
  if (isBack) {
    // Each order is read by itself: nobody can tell here what is to go, and what to come.
    if (isOut && names.length > 1) return 'there'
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
      : after({ ...order, isInstead })
  }
  if (!isOut) return undefined
  const goneBy = (words: string): ClipSet =>
    isHere(words) ? [] : calledBack(words, clips, facts).ids
  const gone = names.flatMap(goneBy)
  // "Only the two about the jars, the other four should stay", once all went
  const others =
    gone.length > 0 ? (goneIn(clips).at(-1) ?? []).filter((id) => !gone.includes(id)) : []
  const back = namesIn(said, true).flatMap((words) =>
    OTHERS.test(words) && others.length > 0 ? others : goneBy(words),
  )
  const isLeavingSome = names.length === 0 && passages.some((each) => isKept(said, each))
  if (isLeavingSome && ONE_OUT.test(text) && !OF_REST.test(text)) {
    const out = placesTold(said, there, here).map((at) => set[at]!)
    return out.length > 0 ? after({ out }) : 'there'
  }
  // Of a single one, nobody can keep some.
  const isKeeping = set.length <= 1 && passages.some((each) => isKept(said, each))
  if (isKeeping || back.length > 0) return after({ back })
  // What went before needs not go.
  if (names.length > 0 && names.every((words) => goneBy(words).length > 0)) return set
  // "Only one, I don't need two" points at none.
  const isPointing = POINTING_OUT.test(text) || passages.length > 0
  // "Throw the others out", where none was named before
  const isOfOthers = spoken.count === set.length && names.some((words) => OTHERS.test(words))
  if ((!isPointing || isOfOthers) && set.length > 1) return 'there'
  const isOfAll = set.length === 1 || spoken.count === set.length
  const meant = isOfAll ? set : newestOf(there).map((at) => set[at]!)
  const out = spoken.isOfSome ? spoken.places.slice(-spoken.count).map((at) => set[at]!) : meant
  if (out.length > 0) return after({ out })
  const refused = placesRefused(said, here)
  // "Only the cake", which none tells, throws nothing away.
  const isOfKeeping = OF_REST.test(text) && passages.some((each) => isKept(said, each))
  const told = refused.length > 0 || isOfKeeping ? refused : placesTold(said, there, here)
  return told.length > 0 ? after({ out: told.map((at) => set[at]!) }) : 'there'
}
