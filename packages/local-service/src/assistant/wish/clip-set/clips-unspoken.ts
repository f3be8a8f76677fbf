import { successorIn } from '@kavrix/service-records'

import { countNamed, messageLineOf, type Reading } from '../../../requests/index.ts'
import { ALL, NONE, REST } from '../clips-spoken-of/clips-meant.ts'
import { isKept } from '../clips-spoken-of/clips-spoken-of.ts'
import type { PresentPlan } from '../clips-spoken-of/present.ts'
import { storiesShown } from '../clips-wanted/back/stories-shown.ts'
import { isExchanging, isInPlace } from '../clips-wanted/back/version-meant.ts'
import { clipsNamedOf } from '../clips-wanted/named/clips-named.ts'
import { namesSaidIn } from '../clips-wanted/named/names-said.ts'
import type { Said } from '../clips-wanted/named/parts-said.ts'
import { type Clip, thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { wantsFewer } from '../message/giving-way.ts'
import { aboutIn, placesTelling } from '../named-clips/clips-about.ts'
import { formOf, type Wish } from '../wish.ts'
import { arranged, ofUnknown } from './arranged.ts'
import { setAfter } from './clip-set.ts'
import { goingIn, sparing } from './clips-staying.ts'
import { mayKeepAll } from './set-wanted.ts'

/** Whether it takes clips out, or brings others for them */
const isTaking = ({ read, besides }: Said): boolean =>
  // "Keep the goat one" alone
  !mayKeepAll({ said: read }) &&
  (read.subjects.includes('delete') ||
    read.acts.includes('others') ||
    besides.some(({ mark }) => mark === 'unwanted') ||
    wantsFewer(read.text))

/** "I don't like any of these" */
const POINTING = /\b(?:it|this|that|these|those|them|they|any|both)\b/i
const SEVERAL = /\b(?:these|those|them|they|any|both|all|every\w*|ones|clips|others?|rest)\b/i
/** "My boss says that five are too many" */
const SAYING_THAT =
  /\b(?:says?|said|thinks?|thought|believes?|finds?|found|feels?|felt|knows?|means?|agrees?|agreed|decided|sure|afraid) that\b/gi
/** "Bin it", whichever that is */
const isOfOne = (text: string): boolean =>
  POINTING.test(text.replaceAll(SAYING_THAT, ' ')) && !SEVERAL.test(text)

/** "Lose the prices", which may be what a clip is about that never says so */
export function placesRefused(words: string, clips: PresentPlan): number[] {
  const telling = placesTelling(words, clips)
  return telling.length > 0 ? telling : aboutIn(words, [...clips.titles.keys()], clips)
}

/** The places of the clips that a message names, and of those that it may want gone, of which some may be any single one */
type Spoken = { named: number[]; going: number[]; single: number[]; most: number }

/** Whether it only says how a clip is to look: "the goat one shorter" */
const isOnlyOfLook = (part: Said): boolean =>
  !isTaking(part) && (part.read.looks.aspect ?? part.read.looks.length) !== undefined

export function spokenOfIn(said: Reading, clips: PresentPlan): Spoken {
  const { parts, places } = namesSaidIn(said, clips)
  const [named, going]: [number[], number[]] = [[], []]
  const called = { titles: clips.titles, topics: clips.topics }
  let near: number[] = []
  let [mayBeAny, mayBeOne] = [false, false]
  for (const part of parts) {
    const { text, subjects } = part.read
    const names = part.names.filter((each) => !isKept(said, each))
    const refused = part.besides.filter(({ mark }) => mark === 'unwanted')
    const meant = [
      ...names.map((each) => places.get(each)!),
      ...refused.map((each) => placesRefused(each.text, clips)),
    ]
    // What is to come back may be called like none that is there.
    const isBack = subjects.includes('back')
    const isUnknown = meant.some(({ length }) => length === 0) && !isBack
    const isOfAll = ALL.test(text) || NONE.test(text) || (isTaking(part) && REST.test(text))
    // "Drop the goat one, and two others instead" takes out the goat.
    const isOfNear = isTaking(part) && meant.length === 0
    const isOpen = isOfNear || isBack || POINTING.test(text)
    const isOfAny = isOpen && meant.length + named.length === 0
    const isSingle = isOfOne(text) && names.every((each) => isOfOne(each.text))
    mayBeAny ||= isOfAll || ((isUnknown || isOfAny) && !isSingle)
    mayBeOne ||= (isUnknown || isOfAny) && isSingle
    named.push(...meant.flat())
    if (!isOnlyOfLook(part)) going.push(...meant.flat(), ...(isOfNear ? near : []))
    // "I can still see the goat": nothing marks what a clip is called by.
    if (part.names.length + part.besides.length === 0) going.push(...placesTelling(text, called))
    if (meant.length > 0) near = meant.flat()
  }
  const kept = [...places].flatMap(([name, own]) => (isKept(said, name) ? own : []))
  const others = [...clips.titles.keys()].filter((at) => !named.includes(at) && !kept.includes(at))
  return {
    named,
    going: mayBeAny ? [...going, ...others] : going,
    single: mayBeOne ? others : [],
    most: Math.min(...parts.map(countGoing)),
  }
}

/** "They are the same, one of them can go": how many go of those that are named */
function countGoing(part: Said): number {
  // "Others for the last two, one of them the goat" counts one that comes.
  const isOfComing = (at: number): boolean => part.besides[at + 1]?.mark === 'wanted'
  const some =
    isTaking(part) && part.besides.find(({ mark }, at) => mark === 'some' && !isOfComing(at))
  return some ? (countNamed(some.text) ?? 1) : Infinity
}

/** Clips that went, and are there again */
const comingIn = (there: Wish, { isArranged, made = [], clips = [] }: Wish): string[] =>
  isArranged
    ? made.filter((id) => !there.made!.includes(id))
    : clips.flatMap(({ becomes, projectId }) =>
        projectId && becomes !== 'replaced' && !there.made!.includes(projectId) ? projectId : [],
      )

/** Those that go for a clip that comes back: another version of the same, or what somebody exchanges for it */
function exchangedFor(
  back: string[],
  there: Wish,
  text: string,
  isNamed: (id: string) => boolean,
  facts: Facts,
): string[] {
  const { successors = {}, results } = there
  const versions = storiesShown(there, facts).flatMap(({ clips, former }) => {
    const coming = former.filter(({ projectId }) => back.includes(projectId))
    const isFor = ({ projectId, shape }: Clip): boolean =>
      coming.some((each) => each.shape === shape || isNamed(projectId) || isInPlace(text))
    return clips.filter(isFor).map(({ projectId }) => projectId)
  })
  const next = isExchanging(text)
    ? back.flatMap((id) => successorIn(results!.projectIds, successors, id) ?? [])
    : []
  return [...versions, ...next]
}

/** Clips go at once only where somebody wants just these gone: else it is asked. */
function withSetLeft(there: Wish, next: Wish, left: string[], facts: Facts): Wish {
  const { sets = [], made = [], successors = {} } = there
  const latest = next.latest!
  const set = setAfter([...sets, made, next.made!], successors, { back: left })
  const isSame = new Set(set).symmetricDifference(new Set(made)).size === 0
  return isSame
    ? ofUnknown(there, { ...latest, isKeeping: mayKeepAll(latest) })
    : { ...arranged(there, set, facts), latest }
}

/** No clip goes that nobody wants gone, whatever a message is taken for. */
export function withUnspokenLeft(earlier: Wish, next: Wish, written: string, facts: Facts): Wish {
  const there = thereIn(earlier)
  if (!there || formOf(there) !== 'clips' || !next.latest || next.latest.isOfAll) return next
  const gone = earlier.isDone ? [] : goingIn(there, earlier)
  // What its owner has thrown away is lost already.
  const isLeft = (id: string): boolean => there.results?.projectIds.includes(id) ?? true
  const lost = goingIn(there, next).filter((id) => !gone.includes(id) && isLeft(id))
  if (lost.length === 0) return next
  const text = messageLineOf(written)
  const { said } = changedWish(there, text, facts).latest!
  const { ids, clips } = clipsNamedOf(earlier, facts)
  const { named, going, single, most } = spokenOfIn(said, clips)
  const isNamed = (id: string): boolean => named.includes(ids.indexOf(id))
  const exchanged = exchangedFor(comingIn(there, next), there, text, isNamed, facts)
  const meant = lost.filter((id) => going.includes(ids.indexOf(id)) || exchanged.includes(id))
  // Of two that are alike, the later one goes.
  const left = lost.filter((id) => !meant.slice(-most).includes(id))
  const isOne = left.length === 1 && single.includes(ids.indexOf(left[0]!))
  if (left.length === 0 || isOne) return next
  return next.isArranged ? withSetLeft(there, next, left, facts) : sparing(next, left)
}
