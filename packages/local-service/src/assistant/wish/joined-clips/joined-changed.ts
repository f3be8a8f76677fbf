import { isDeepStrictEqual } from 'node:util'

import { messageLineOf, shapeIn, withShortWordsSpelt } from '../../../requests/index.ts'
import { isMade, type PlannedClip } from '../../../runs/brief.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import { unchanged, wishWith } from '../clips-wanted/plan-wanted.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { placesTold } from '../sequence/order-told.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { joinedEntries, plannedFor } from './joined-entries.ts'
import { joinedNamedIn, meantBy } from './joined-named.ts'
import { piecesKnown } from './pieces-known.ts'
import { OF_SINGLES, saidOfJoined } from './said-of-joined.ts'

/** What is cut within the stories that a clip shows */
const OF_SENTENCES = /\b(?:sentences?|lines?|remarks?|words?|where (?:he|she|it|they|i|we))\b/i

/** "Same as the long one, but …", "the same teaser with …" wants a second one. */
const SAME = /\b(?:same as|(?:the|that) same (?!order|way)\p{L}+)\b/iu

type Change = { id: string; entries: Entry[]; inside: string; rest: string }

const OTHERS = /\b(?:singles?|own|new|separate\w*|another|more|clips|ones)\b/i

/** "Goat first, then the roof": the clips that were put together of these, where no other shows them */
function joinedOrdered(text: string, joined: string[], there: Wish, facts: Facts): string[] {
  if (OTHERS.test(text)) return []
  const ids = joined.filter((id) => {
    const pieces = piecesKnown(id, there, there, facts)
    const ordered = pieces.own.length > 1 ? placesTold(text, pieces) : []
    return ordered.length > 1 && ordered.every((at) => pieces.own.includes(at))
  })
  return ids.length > 0 ? meantBy('', ids, there, facts) : []
}

/** What a message makes of each clip that was put together, and of whose inside it speaks */
function changesIn(text: string, there: Wish, plan: Wish, facts: Facts): Change[] {
  const { projectIds } = there.results!
  const joined = projectIds.filter((id) => isPutTogether(id, facts))
  if (joined.length === 0) return []
  const planned = joined.filter((id) => plannedFor(id, plan).length > 0)
  const { newest = [] } = there
  const near = planned.length > 0 ? planned : joined.filter((id) => newest.includes(id))
  const named = joinedNamedIn(text, there, near, facts)
  const isOpen = named.length === 0
  const ids = isOpen
    ? planned.length > 0
      ? planned
      : joinedOrdered(text, joined, there, facts)
    : joined.filter((id) => named.some((each) => each.ids.includes(id)))
  return ids.flatMap((id): Change[] => {
    const pieces = piecesKnown(id, there, plan, facts)
    const parted = saidOfJoined(text, named, pieces, isOpen)
    if (!parted || OF_SENTENCES.test(parted.inside)) return []
    const entries = joinedEntries(parted.inside, pieces, there, plan, facts, SAME.test(text))
    return entries ? [{ id, entries, ...parted }] : []
  })
}

/** An open plan without what it does with some clips */
function withoutThese(plan: Wish, ids: string[]): Wish {
  const clips = clipsWanted(plan).flatMap((clip, at, all): PlannedClip[] => {
    const { projectId = '' } = clip
    if (!ids.includes(projectId)) return [clip]
    const isFirst = all.findIndex((each) => each.projectId === projectId) === at
    return isFirst ? [{ projectId, becomes: 'kept' }] : []
  })
  return { ...plan, clips, count: clips.filter(isMade).length }
}

/** Nothing that it says has still to be done by hand. */
const withoutSubjects = (latest: Latest): Latest => ({
  ...latest,
  said: { ...latest.said, subjects: [] },
})

/** Whether a plan does just that with a clip, or leaves it as it is where none is open */
function isAsPlanned(id: string, entries: Entry[], plan: Wish): boolean {
  const looksOf = (clips: PlannedClip[]) =>
    clips.map(({ aspect = plan.aspect, lasting, isBeside = false, cut }) => {
      return [aspect, lasting, isBeside, cut?.parts]
    })
  const made = entries.filter(isMade)
  return isDeepStrictEqual(looksOf(made), looksOf(plannedFor(id, plan)))
}

/**
 * What a message makes of finished clips that were put together: which stories such a one shows, in which order, and how
 * that looks. All else that it orders is planned with it, as if it had been sent alone.
 */
export function wishOfJoinedChanged(
  earlier: Wish,
  message: string,
  facts: Facts,
  wishAfter: (earlier: Wish, order: string) => Wish,
): Wish | undefined {
  const there = thereIn(earlier)
  if (!there?.results || formOf(there) !== 'clips') return undefined
  const isAnswer = earlier.options?.some(({ reply }) => reply === message)
  if (isAnswer || PROJECT_HEADER.test(message)) return undefined
  // "Aardvark → parrot → lion"
  const spelt = withShortWordsSpelt(messageLineOf(message))
  const line = spelt.replaceAll(/[=-]?>|→/g, (arrow) => ','.padEnd(arrow.length))
  const changes = changesIn(line, there, earlier, facts)
  const [first] = changes
  if (!first) return undefined
  const ids = changes.map(({ id }) => id)
  const entries = there.results.projectIds.flatMap(
    (projectId): Entry[] =>
      changes.find(({ id }) => id === projectId)?.entries ?? [{ projectId, becomes: 'kept' }],
  )
  const next = /\p{L}/u.test(first.rest) ? wishAfter(earlier, first.rest) : earlier
  const { latest } = changedWish(there, first.inside, facts)
  if (changes.every(({ id, entries: own }) => isAsPlanned(id, own, earlier))) {
    if (next !== earlier) return next
    // It is so already, and a plan that is open tells that.
    if (earlier.isDone) return unchanged(earlier, withoutSubjects(latest!))
  }
  const others = next.isArranged ? planOfSet(there, next) : next
  const isOpen = others.open === 'changed' || !others.isDone
  const left = others.clips && isOpen ? withoutThese(others, ids) : undefined
  const titled = next.titled && { ...next.titled, isOnly: false }
  // "The first two wide, and the goat out of the long one", which is one of these
  const shaped = entries.map((entry): Entry => {
    const isOfOthers = next === earlier || OF_SINGLES.test(first.rest)
    const [also] = isOfOthers ? [] : plannedFor(entry.projectId!, others)
    const aspect = also?.aspect ?? (others.aspect === 'own' ? undefined : others.aspect)
    const isUnsaid = entry.becomes === 'changed' && !shapeIn(first.inside)
    return also && isUnsaid ? { ...entry, aspect } : entry
  })
  const own = wishWith({ ...there, clips: undefined }, shaped, [], latest!, facts)
  const plan = left && own.clips ? joinedPlans(left, own, facts) : (left ?? own)
  return { ...plan, latest: { ...own.latest!, isTogether: true }, titled }
}
