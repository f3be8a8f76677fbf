import type { ClipSet } from '@kavrix/service-records'

import type { Reading } from '../../../../requests/index.ts'
import { presentOf } from '../../clips-spoken-of/present.ts'
import type { Facts } from '../../facts.ts'
import { keepsPresent, withoutNextTo } from '../../finished-clips/versions-kept.ts'
import { placesMentioned } from '../../named-clips/clips-mentioned.ts'
import type { Wish } from '../../wish.ts'
import { isOrder, partsSaidIn, type Said } from '../named/parts-said.ts'
import { isKeepingGone, pointsAtGone } from '../taken-out.ts'
import { SHAPES } from '../there/planned.ts'
import { allAsBefore } from './all-as-before.ts'
import { withPlacesGiven } from './in-place-of.ts'
import {
  type Beside,
  besideOf,
  isAbout,
  isNaming,
  isTakingOut,
  restOf,
  withOthersKept,
} from './said-beside.ts'
import { setBefore } from './set-before.ts'
import { type Known, knownOf, storiesCalled, storiesWanted } from './stories-called.ts'
import { thoseBack } from './those-back.ts'
import { AS_BEFORE, type Back, backAs, backsFor, thereAs } from './version-meant.ts'

type CalledBack = {
  back: Back[]
  /** All clips that there are then, where it speaks of all */
  set?: ClipSet
  /** What else the message orders, one thing after the other */
  rest: Beside[]
  /** It speaks of all that the last run changed. */
  isOfAll?: true
}

/** "The van one back to the long cut" */
const BACK_TO = /\bback to\b/i

/** But not sentences that are missing in one */
function isOfClips({ read: { text, subjects } }: Said, there: Wish): boolean {
  const isStaying = isKeepingGone(text) && pointsAtGone(there, text).length > 0
  return (subjects.includes('back') || BACK_TO.test(text) || isStaying) && !subjects.includes('cut')
}

const TOO = /\b(?:too|also|as well)\b/i

/** "The flood one too, and the whale back to how it was": what is only named gets the same. */
const isLikewise = ({ read: { text, subjects, looks }, names, besides }: Said): boolean =>
  TOO.test(text) &&
  names.length > 0 &&
  subjects.length + besides.length === 0 &&
  (looks.aspect ?? looks.length ?? looks.level) === undefined

const MISSING = /\b(?:missing|forgot(?:ten)?|disappeared|vanished|lost)\b/i

/** "Still missing: the ring in landscape": a format that a clip has or had is wanted beside the others. */
function isOfMissing(part: Said, said: Reading, known: Known): boolean {
  const { aspect } = part.read.looks
  if (!MISSING.test(said.text) || !isOrder(part) || !aspect || aspect === 'own') return false
  const places = part.names.flatMap(({ text }) => storiesCalled(text, known))
  const isKnown = (at: number): boolean =>
    [...known.stories[at]!.clips, ...known.stories[at]!.former].some(
      ({ shape }) => shape === SHAPES[aspect],
    )
  return places.length > 0 && places.every(isKnown)
}

/** "The ring one back how it was, the roof one stays short": what is said of a clip that stays describes no other. */
const withoutStaying = ({ read, names }: Said): string =>
  names.reduce((left, { mark, text }) => {
    const at = mark === 'kept' ? left.indexOf(text) : -1
    return at < 0 ? left : left.slice(0, at) + left.slice(at).replace(/^[^,.;!?]*/, '')
  }, read.text)

/**
 * "Where did the wide goat one go? I want it back. The long one": what is said around it of the same clip describes it, and
 * so does what is needed of those that are only "they".
 */
function describing(part: Said, story: number, parts: Said[], known: Known): string {
  const at = parts.indexOf(part)
  const isOfIt = (each: Said): boolean =>
    !(isOrder(each) && (isNaming(part) || isTakingOut(each))) && isAbout(each, story, known)
  const end = parts.findIndex((each, place) => place > at && (isOrder(each) || isNaming(each)))
  const behind = parts.slice(at, end < 0 ? undefined : end)
  return [...parts.slice(0, at).filter(isOfIt), ...behind].map(withoutStaying).join(' ')
}

/** "Bring it back", where nothing tells which clip that is but what went last */
const isNamingNone = (part: Said, before: string, { names }: Known): boolean =>
  !isNaming(part) &&
  !AS_BEFORE.test(part.read.text) &&
  (isKeepingGone(part.read.text) ||
    placesMentioned(`${before} ${part.read.text}`, names) === undefined)

const LIKED = /\b(?:better|nicer|best|prefer\w*|liked?|loved?)\b/i

/** The stories of which a message wants a clip back, with what it says of each, and clips at which it only points */
type Called = {
  parts: Said[]
  wanted: Said[]
  known: Known
  words: Map<number, string>
  gone: string[]
}

/** Nothing where a message wants none back, or where nobody can tell which */
function calledIn(there: Wish, said: Reading, facts: Facts, isChosen: boolean): Called | undefined {
  const parts = partsSaidIn(said, said.passages, presentOf(there, facts))
  const known = knownOf(there, facts)
  const called = parts.filter((part) => isOfClips(part, there) || isOfMissing(part, said, known))
  if (called.length === 0) return undefined
  const wanted = parts.filter((part) => called.includes(part) || isLikewise(part))
  const words = new Map<number, string>()
  const gone: string[] = []
  const open: string[] = []
  for (const part of isChosen ? [] : wanted) {
    const those = thoseBack(part, parts, said, there, facts)
    if (those) {
      for (const [at, { clips }] of known.stories.entries())
        if (clips.some(({ projectId }) => those.ids.includes(projectId))) words.set(at, those.words)
      continue
    }
    const before = parts
      .slice(0, parts.indexOf(part))
      .map(({ read }) => read.text)
      .join(' ')
    const pointed = isNamingNone(part, before, known) ? pointsAtGone(there, part.read.text) : []
    gone.push(...pointed)
    const places = pointed.length > 0 ? [] : storiesWanted(part, before, known)
    if (!places && isNaming(part)) return undefined
    // "Upright was nicer. All of them back": another part tells which.
    if (!places && LIKED.test(part.read.text)) open.push(part.read.text)
    for (const at of places ?? []) {
      const like = called.includes(part) ? '' : called.map(withoutStaying).join(' ')
      const own = `${describing(part, at, parts, known)} ${like}`
      words.set(at, `${words.get(at) ?? ''} ${own}`)
    }
  }
  const described = [...words].map(([at, own]) => [at, [...open, own].join(' ')] as const)
  return { parts, wanted, known, words: new Map(described), gone }
}

/**
 * The clips that a message wants back, where it names them: each in the version that its words describe, or else in the
 * one before. Nothing where it isn't sure which are meant; whoever was asked has `chosen` them.
 */
export function clipsCalledBack(
  there: Wish,
  said: Reading,
  facts: Facts,
  chosen: string[] = [],
): CalledBack | undefined {
  const set = chosen.length > 0 ? undefined : setBefore(there, said, facts)
  if (set) return { back: [], set, rest: [], isOfAll: true }
  const all = chosen.length > 0 ? undefined : allAsBefore(there, said, facts)
  if (all) return { back: all, rest: [], isOfAll: true }
  const found = calledIn(there, said, facts, chosen.length > 0)
  if (!found) return undefined
  const { parts, wanted, known, words, gone } = found
  const { stories } = known
  const ofChosen = stories.flatMap((story) =>
    story.former
      .filter(({ projectId }) => chosen.includes(projectId))
      .map((clip) => ({ back: [backAs(clip, story, said.text, there)] })),
  )
  const called = [...words].map(([at, text]) => ({
    at,
    back: backsFor(stories[at]!, withoutNextTo(text), there, facts),
  }))
  const rest = restOf(parts, wanted, [...words.keys()], known)
  // A clip that never was any other is as somebody wants it, and so is "the long one" that is there.
  const isAsWanted = ({ at, back }: (typeof called)[0]): boolean =>
    (rest.length > 0 || called.some((each) => each.back.length > 0)) &&
    (stories[at]!.former.length === 0 ||
      (back.length === 0 && thereAs(stories[at]!, words.get(at)!, facts) !== undefined))
  const meant = [...ofChosen, ...called.filter((each) => !isAsWanted(each))]
  const coming = meant.flatMap((each) => each.back)
  // "Lose the ring clip, I want the trumpet back instead" may be a single order.
  const isNamingGone = there.isNamingGone || [...rest, ...wanted].some(isTakingOut)
  const former = isNamingGone ? withOthersKept(coming, stories) : coming
  const isOfNone = called.length + ofChosen.length + gone.length === 0
  if (isOfNone || meant.some((each) => each.back.length === 0)) return undefined
  const back = withPlacesGiven([...gone.map((id): Back => ({ id })), ...former], there, said, facts)
  return {
    // "Can she have it tall, as it was? I still want mine": what is there stays beside it.
    back: keepsPresent(said.text) ? back.map(({ id }) => ({ id })) : back,
    rest: rest.map((part) => besideOf(part, parts, wanted)),
  }
}

/** The clips that a message wants back, and nothing else, though they are there just as it describes them */
export function clipsStillThere(there: Wish, said: Reading, facts: Facts): string[] {
  const found = calledIn(there, said, facts, false)
  if (!found || found.gone.length > 0) return []
  const { parts, wanted, known, words } = found
  if (restOf(parts, wanted, [...words.keys()], known).length > 0) return []
  const ids = [...words].map(([at, text]) => thereAs(known.stories[at]!, text, facts)?.projectId)
  return ids.every((id) => id !== undefined) ? ids : []
}

/** Whether each order of a message wants clips back, and it is known which: it is carried out as a whole */
export function isOnlyOfBack(there: Wish, said: Reading, facts: Facts): boolean {
  const called = clipsCalledBack(there, said, facts)
  return called ? called.rest.length === 0 : clipsStillThere(there, said, facts).length > 0
}
