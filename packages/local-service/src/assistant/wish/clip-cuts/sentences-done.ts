import { doMeet } from '../../../choosing/index.ts'
import {
  countsOnly,
  countsSome,
  isOnlyAsking,
  type Reading,
  shapeIn,
  withoutJoin,
} from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { asChange, orNone } from '../open-plan/open-plan.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, wantsOthers, type Wish } from '../wish.ts'
import { clipCutsIn, type NamedClips } from './clip-cuts.ts'
import { asBefore, isCut, withLengthsOf } from './clips-before.ts'
import { clipsPlanned, withCut, withoutLoss, withOwnShapeCut } from './clips-planned.ts'
import { type ClipCut, cutOf, isSameVersion, type SpokenClip } from './cut-told.ts'
import { saidOfAny } from './same-cut.ts'
import { type SentencesSaid, sentencesSaidIn } from './sentences-said.ts'
import { shownIn } from './sentences-shown.ts'

/** "The hamster without the last sentence, and a wide version of it", "without it in both, square and wide" */
function isOfBothShapes({ text }: Reading, orders: string[]): boolean {
  const isOfBoth = (order: string): boolean => {
    const rest = text.slice(text.indexOf(order) + order.length)
    return /\bboth\b/i.test(order) || (!shapeIn(order) && shapeIn(rest) !== undefined)
  }
  return orders.some(isOfBoth)
}

/** Those that a message gives another length are meant by what it says of that, where it names none. */
function namesOfShorter(names: NamedClips, clips: SpokenClip[]): NamedClips {
  const projectIds = clips.flatMap(({ projectId, planned }) => (planned ? projectId : []))
  return names.length > 0 || projectIds.length === 0 ? names : [{ start: 0, end: 0, projectIds }]
}

/** A message without what it says of sentences, once that is done: nothing else is told of it. */
function besideOrders(said: Reading, done: string[]): Reading {
  const spans = done.map((order) => ({ start: said.text.indexOf(order), length: order.length }))
  const isDone = (at: number): boolean =>
    spans.some(({ start, length }) => start >= 0 && at >= start && at < start + length)
  return {
    ...said,
    subjects: said.subjects.filter((each) => done.length === 0 || !/^(?:cut|slow)$/.test(each)),
    passages: said.passages.filter(({ start }) => !isDone(start)),
  }
}

type Said = SentencesSaid & {
  /** The clips that it names for them */
  named: string[]
  /** All that it wants cut is named. */
  isNamingAll: boolean
}

function saidOfSentences(said: Reading, earlier: Wish, next: Wish, facts: Facts): Said {
  const all = sentencesSaidIn(said, earlier, next, facts)
  const namesOf = (order: string): NamedClips =>
    all.names.filter(({ start, end }) => order.includes(said.text.slice(start, end)))
  return {
    ...all,
    named: all.orders.flatMap(namesOf).flatMap(({ projectIds }) => projectIds),
    isNamingAll: all.orders.every((order) => namesOf(order).some(({ isOfCount }) => !isOfCount)),
  }
}

/** The plan in which that is done: whoever speaks of a sentence of a clip takes none out of it. */
function planToCut(
  earlier: Wish,
  next: Wish,
  said: Reading,
  { parts, orders, named }: Said,
  facts: Facts,
): Wish {
  // Whoever only speaks of sentences leaves all else of a plan as it is.
  const isOfAll =
    !said.looks.aspect &&
    !wantsOthers(said) &&
    (orders.every(countsOnly) ||
      next.shows?.every((told) => earlier.shows?.some((each) => doMeet(each, told)))) &&
    parts.every((part) => orders.includes(part) || !part.trim())
  const changed = isOfAll && !earlier.isDone ? clipsThat(earlier, 'changed') : []
  if (thereIn(earlier)) return withoutLoss(next, earlier, [...named, ...changed], facts)
  return isOfAll ? { ...earlier, latest: next.latest } : next
}

/** What of all that is left to be cut in a plan, and what nobody finds in its clips */
function cutsLeft(earlier: Wish, plan: Wish, said: Said, facts: Facts) {
  const { parts, orders, names, named, refused, isNamingAll } = said
  const before = earlier.isDone ? [] : clipsPlanned(earlier, facts)
  const planned = clipsPlanned({ ...plan, foreseen: earlier.foreseen }, facts).toSorted(
    (one, other) => Number(other.isSpokenOf) - Number(one.isSpokenOf),
  )
  const clips = planned.map((clip) => asBefore(before, clip))
  const cutSince = planned.filter((clip, at) => isCut(clip, clips[at]!))
  const isCutSince = (clip: ClipCut | SpokenClip): boolean =>
    cutSince.some((each) => isSameVersion(each, clip))
  const found = clipCutsIn(parts.join(''), clips, namesOfShorter(names, clips), {
    orders: parts,
    before: earlier.isDone ? [] : earlier.talk?.texts,
    refused,
  })
  const left = orders.filter((order) => found.left.includes(order))
  // Where the plan has cut a clip for it, only what is named to the letter tells more.
  const isTimed = (cut: ClipCut): boolean =>
    clips.some((clip) => isSameVersion(clip, cut) && clip.planned !== undefined)
  const cuts = [
    ...(found.isSame ? [] : found.cuts.filter((cut) => !isCutSince(cut) || isTimed(cut))),
    ...(left.length > 0 ? [] : found.exact.filter(isCutSince)),
    // Where all that it wants cut is named, no other clip is.
    ...clips.flatMap((clip) => {
      const isOther = isNamingAll && clip.isSpokenOf && !named.includes(clip.projectId)
      return isOther && isCutSince(clip) ? cutOf(clip, shownIn(clip.sentences)) : []
    }),
  ]
  return { cuts, cutSince: cutSince.map(({ projectId }) => projectId), left, parted: found.parted }
}

/**
 * "The end of the first one can go" takes out no clip, and "clip 3 without the last sentence" is no remark: a plan in which
 * all stay that are there.
 */
function withClipsOfParts(earlier: Wish, next: Wish, facts: Facts): Wish {
  const { latest, isArranged, isDone } = next
  if (!isDone || !earlier.isDone || !latest || latest.isOfUnknown || !countsSome(latest.text))
    return next
  const plan = { ...planOfSet(earlier, next), isDone: undefined, latest: asChange(latest) }
  const { said } = changedWish(earlier, latest.text, facts).latest!
  const { orders, named } = saidOfSentences(said, earlier, plan, facts)
  const isOfGone = named.some((id) => clipsThat(plan, 'replaced').includes(id))
  const isOfParts = isArranged ? isOfGone : named.length > 0 && !isOnlyAsking(said)
  return isOfParts && orders.some(countsSome) ? plan : next
}

/**
 * A plan with all that its message says of sentences: what the plan has left out of that is done in it, and what nobody
 * finds in its clips is told.
 */
export function withSentencesDone(earlier: Wish, after: Wish, facts: Facts): Wish {
  // "Starting with the goat" tells where a clip comes among those that are put together.
  if (after.latest?.isTogether) return after
  const there = thereIn(earlier)
  const next = withLengthsOf(earlier, withClipsOfParts(earlier, after, facts))
  const { latest } = next
  const isPlan = earlier.goal && !next.isDone && (next.clips ?? next.shows)
  if (!isPlan || !latest || formOf(next) !== 'clips') return next
  const { said: read } = changedWish(there ?? earlier, latest.text, facts).latest!
  const said = saidOfSentences(read, earlier, next, facts)
  const { orders, names, named } = said
  if (orders.length === 0) return next
  const plan = planToCut(earlier, next, read, said, facts)
  const { cuts, cutSince, left, parted } = cutsLeft(earlier, plan, said, facts)
  const isDone = cutSince.some((id) => named.length === 0 || named.includes(id))
  const ownCut = cuts.reduce((all, cut) => withCut(all, cut, facts), plan)
  const cut = [...cutSince, ...cuts.map(({ projectId }) => projectId)]
  const cutPlan =
    there && isOfBothShapes(read, orders) ? withOwnShapeCut(ownCut, cut, facts) : ownCut
  const done = orders.filter((order) => !left.includes(order))
  const undone = isDone ? [] : left.map(withoutJoin)
  const own = {
    ...latest,
    said: besideOrders(latest.said, done),
    parted,
    undone: [...new Set([...(latest.undone ?? []), ...undone])],
  }
  const whole = there ? orNone(cutPlan, own) : { ...cutPlan, latest: own }
  return { ...whole, saidOfCut: saidOfAny(read.text, orders, names) }
}
