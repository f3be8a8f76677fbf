import { isDeepStrictEqual } from 'node:util'

import { shapeIn } from '../../../requests/index.ts'
import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { fateIn, NO_NEW } from '../clips-together/listed/fate-told.ts'
import { isJoining } from '../clips-together/listed/joining-said.ts'
import { entriesOf, isAmong } from '../clips-together/planned-entries.ts'
import { isSame } from '../clips-together/stories-found.ts'
import { unchanged, wishWith } from '../clips-wanted/plan-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { isNew } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { asFormerly } from './as-formerly.ts'
import { joinedEntries } from './joined-entries.ts'
import { type Joined, joinedIn, makesOnly, piecesOf, showsSame } from './joined-known.ts'
import { joinedMeant } from './joined-meant.ts'
import { type JoinedNamed, joinedNamedIn } from './joined-named.ts'
import { joinedOrdered } from './joined-ordered.ts'
import {
  asBefore,
  joinedLeft,
  joinsApart,
  type Left,
  onlyTogether,
  withoutNews,
} from './joined-whole.ts'
import { lineOfJoined, withoutTalk } from './line-of-joined.ts'
import { clausesIn, OF_SINGLES, type Parted, saidOfJoined } from './said-of-joined.ts'

/** "Same as the long one, but …", "the same teaser with …" wants a second one. */
const SAME =
  /\b(?:same as|(?<!\b(?:in|into|to|of|from|with) )(?:the|that) same (?!order|way)\p{L}+)\b/iu

/** "One big video with everything that we have" shows what is there, and is none of that. */
const OF_ALL =
  /^\W*(?:(?:great|nice|ok|super|cool|perfect|thanks?|now|and|then|also|please|make|do|i|want|need|me|us|give)\b\W*)*(?:an?|one|another) (?:\p{L}+ ){0,2}(?:clip|video|vid|film|reel) (?:with|of|from|out of) (?:everything|all)\b/iu

type Change = Parted & {
  joined: Joined
  entries: Entry[]
  /** "The singles can go": those of which it is put together */
  isOldGoing: boolean
  /** It wants something there that nobody can find. */
  isUnknown: boolean
}

const EXCEPTING = /^\W*(?:apart from|except|but not|without)\b/i
const ORDER = /\p{L}+\W+\p{L}+\W+\p{L}/u

/** "The single ones can go, and the goat wide": what else is said beside what becomes of those; nothing where they don't go */
function restOfFate(text: string): string | undefined {
  if (isJoining(text)) return undefined
  const clauses = clausesIn(text)
  const pieces = clauses.map(({ start }, at) => text.slice(start, clauses[at + 1]?.start))
  const others = pieces.filter((each) => fateIn(each) !== 'gone')
  if (others.length === pieces.length) return fateIn(text) === 'gone' ? '' : undefined
  return others.filter((each) => ORDER.test(each) && !EXCEPTING.test(each)).join('')
}

/** What a message makes of the clips that show several, and of whose inside it speaks */
function changesIn(
  text: string,
  joined: Joined[],
  named: JoinedNamed[],
  plan: Wish,
  facts: Facts,
): Change[] {
  // Where no other clip is, whatever is said is said of that one.
  const isAlone = thereIn(plan)?.results?.projectIds.length === 1
  const changed = joined.filter((each) => each.planned.length > 0)
  const planned = changed.length === 0 && isAlone ? joined : changed
  const meant =
    named.length > 0
      ? joined.filter(({ id }) => named.some((each) => each.ids.includes(id)))
      : planned.length > 0
        ? joinedMeant(text, planned, plan, facts)
        : joinedOrdered(text, joined, plan, facts)
  const changes = meant.flatMap((each): Change[] => {
    const before = each.isFinished
      ? asFormerly(text, each.id, named, thereIn(plan)!, facts)
      : undefined
    if (before) return [{ ...before, joined: each, isOldGoing: false, isUnknown: false }]
    const pieces = piecesOf(each, plan, facts)
    const { inside, rest } = saidOfJoined(text, each.id, named, pieces) ?? {
      inside: '',
      rest: text,
    }
    const isOnly = named.length > 0 || makesOnly(meant, plan)
    const isCopy = SAME.test(text)
    const entries = inside
      ? joinedEntries(inside, each, pieces, plan, facts, { isCopy, isOnly })
      : undefined
    const others = restOfFate(rest)
    const isOldGoing = !each.isFinished && (NO_NEW.test(text) || others !== undefined)
    if (!entries && !isOldGoing) return []
    const isUnknown = entries === 'unknown'
    const left = isUnknown || !entries ? each.planned : entries
    const own = { joined: each, entries: left, inside, isOldGoing, isUnknown }
    return [{ ...own, rest: isOldGoing ? (others ?? '') : rest }]
  })
  // What is said of another one is done with the rest.
  return changes.filter(({ inside }) => inside === changes[0]!.inside)
}

/** Nothing that it says has still to be done by hand. */
const withoutSubjects = (latest: Latest): Latest => ({
  ...latest,
  said: { ...latest.said, subjects: [] },
})

/** Whether a plan does just that with a clip, or leaves it as it is where none is open */
function isAsPlanned({ joined, entries, isOldGoing }: Change, plan: Wish): boolean {
  if (isOldGoing || entries.some(({ isBack }) => isBack)) return false
  const looksOf = (clips: PlannedClip[]) =>
    clips.map(({ aspect = plan.aspect, lasting, isBeside = false, cut, joins }) => {
      return [aspect, lasting, isBeside, cut?.parts, joins]
    })
  return isDeepStrictEqual(looksOf(entries.filter(isMade)), looksOf(joined.planned))
}

const idsOf = (clips: PlannedClip[]): string[] =>
  clips.flatMap(({ joins = [] }) => joins.flatMap(({ projectId }) => projectId ?? []))

/** Where the clips go of which one is put together, those go that it is put together of from now on */
function withOldOnes(all: Entry[], { joined, entries, isOldGoing }: Change): Entry[] {
  if (joined.isFinished) return all
  const [before, now] = [joined.planned, entries].map(idsOf) as [string[], string[]]
  const going = all.flatMap(({ projectId, becomes }) => (becomes === 'replaced' ? projectId : []))
  // One of them may only give way to another.
  const isGoing = isOldGoing || (before.length > 0 && before.every((id) => going.includes(id)))
  return all.map((entry): Entry => {
    const { projectId = '' } = entry
    if (!isGoing || !(before.includes(projectId) || now.includes(projectId))) return entry
    return { projectId, becomes: now.includes(projectId) ? 'replaced' : 'kept' }
  })
}

/** A plan that does this with some clips, and all else as it did */
function withChanges(plan: Wish, changes: Change[]): Entry[] {
  const all = changes.reduce(withOldOnes, entriesOf(plan))
  const isOf = ({ joined }: Change, entry: Entry): boolean =>
    joined.isFinished ? entry.projectId === joined.id : showsSame(entry, joined.planned[0]!)
  const firsts = changes.map((change) => all.find((entry) => isOf(change, entry)))
  const before = all.flatMap(({ joins = [] }) => joins)
  const added = changes
    .flatMap(({ entries }) => entries.flatMap(({ joins = [] }) => joins))
    .filter((join) => !before.some((each) => isSame(each, join)))
  // A new clip that comes into another one is none of its own any more, unless others are both.
  const areBoth = all.some((entry) => isNew(entry) && isAmong(entry, before))
  // The rest of the message may bring the same clip back.
  const isThere = ({ isBack, projectId }: Entry): boolean =>
    isBack === true && all.some((each) => each.projectId === projectId)
  return all.flatMap((entry) => {
    const own = changes.findIndex((change) => isOf(change, entry))
    if (own < 0) return !areBoth && isNew(entry) && isAmong(entry, added) ? [] : entry
    return firsts[own] === entry ? changes[own]!.entries.filter((each) => !isThere(each)) : []
  })
}

/** "The first two wide, and the goat out of the long one", which is one of these */
function inShapeOfAll({ joined, entries, inside, rest }: Change, others: Wish): Entry[] {
  const also = others.clips?.find((clip) => clip.projectId === joined.id && isMade(clip))
  if (!also || shapeIn(inside) || OF_SINGLES.test(rest)) return entries
  const aspect = also.aspect ?? (others.aspect === 'own' ? undefined : others.aspect)
  return entries.map((entry) => (entry.becomes === 'changed' ? { ...entry, aspect } : entry))
}

/** A plan that does this, and what was planned before it */
function planWith(plan: Wish, entries: Entry[], latest: Latest, before: Wish, facts: Facts): Wish {
  const next = wishWith({ ...plan, clips: undefined }, entries, [], latest, facts)
  return {
    ...next,
    latest: { ...next.latest!, isTogether: true },
    last: before.isDone ? undefined : { ...before, last: undefined },
  }
}

/** An open plan that does no more than this, and then whatever else a message orders */
function planLeft(
  { entries, rest }: Left,
  line: string,
  plan: Wish,
  facts: Facts,
  wishAfter: WishAfter,
): Wish {
  const { latest } = changedWish(thereIn(plan) ?? plan, line, facts)
  const left = planWith(plan, entries, latest!, plan, facts)
  return /\p{L}{3}/u.test(rest) ? wishAfter({ ...left, open: undefined }, rest) : left
}

/**
 * What a message makes of clips that show several, finished or planned: which stories such a one shows, in which order, and
 * how that looks. All else that it orders is planned with it, as if it had been sent alone.
 */
export function wishOfJoinedChanged(
  earlier: Wish,
  message: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const there = thereIn(earlier)
  if (!earlier.goal || formOf(there ?? earlier) !== 'clips') return undefined
  const isAnswer = earlier.options?.some(({ reply }) => reply === message)
  if (isAnswer || PROJECT_HEADER.test(message)) return undefined
  const joined = joinedIn(earlier, facts)
  if (joined.length === 0) return undefined
  const line = withoutTalk(lineOfJoined(message), presentOf(there ?? earlier, facts).present)
  if (joined.every((each) => each.planned.length === 0) && OF_ALL.test(line)) return undefined
  const named = joinedNamedIn(line, joined, earlier, facts)
  const left =
    onlyTogether(line, joined, earlier) ??
    joinedLeft(line, joined, named, earlier) ??
    (named.length === 0 ? withoutNews(line, earlier, facts) : undefined) ??
    joinsApart(line, joined, earlier) ??
    asBefore(line, earlier, facts)
  if (left === 'nothing') return wishAfter(earlier, 'Never mind')
  if (left) return planLeft(left, line, earlier, facts, wishAfter)
  const changes = changesIn(line, joined, named, earlier, facts)
  const [first] = changes
  if (!first) return undefined
  const next = /\p{L}/u.test(first.rest) ? wishAfter(earlier, first.rest) : earlier
  const latest = changedWish(there ?? earlier, first.inside, facts).latest!
  if (first.isUnknown)
    return unchanged(next, {
      ...withoutSubjects(latest),
      undone: [line.replace(first.rest, '').trim()],
    })
  if (changes.every((each) => isAsPlanned(each, earlier)))
    // It is so already, and a plan that is open tells that.
    return next === earlier ? unchanged(earlier, withoutSubjects(latest)) : next
  const base = next.isArranged ? planOfSet(there!, next) : next
  const shaped = changes.map((each) => {
    return next === earlier ? each : { ...each, entries: inShapeOfAll(each, base) }
  })
  const titled = next.titled && { ...next.titled, isOnly: false }
  return { ...planWith(base, withChanges(base, shaped), latest, earlier, facts), titled }
}
