import { messageLineOf, namesGivenIn, readingOf } from '../../../requests/index.ts'
import { clipsThat } from '../../../runs/brief.ts'
import { PROJECT_HEADER } from '../../conversation/latest-text.ts'
import { arranged } from '../clip-set/arranged.ts'
import { newestOf, presentOf } from '../clips-spoken-of/present.ts'
import { isPutTogether } from '../clips-together/put-together.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import { isSameStory } from '../clips-wanted/there/story-groups.ts'
import type { Facts } from '../facts.ts'
import { clipsWanted } from '../measures/own-looks.ts'
import { changedWish } from '../message/changed-wish.ts'
import { asChange } from '../open-plan/open-plan.ts'
import { asLeft } from '../order-wish.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { asListed } from './as-listed.ts'
import { knownAsWhole, orderOfNumbered } from './beside-joined.ts'
import { placesNone, standingAs } from './clips-brought.ts'
import { knownByName } from './clips-named.ts'
import { filmOf, type Placing, wordsBringing } from './placing.ts'
import { type Known, maySayOrder, type Sequence, sequenceIn } from './sequence-in.ts'
import { withSequenceKept } from './sequence-kept.ts'
import { clipsStandingIn, type StandingClip, standingSo } from './standing-clips.ts'

/** Whether nothing has to be made for it: a plan for finished clips may still count as done. */
const isOfSet = ({ isDone, open, clips }: Wish): boolean =>
  isDone === true && !(open === 'changed' && clips)

/** The clips of a wish as they stand once it is carried out, and which of them came since an earlier one */
function standingIn(wish: Wish, earlier: Wish = wish): StandingClip[] {
  const before = thereIn(earlier)?.made ?? []
  const newest = newestOf(wish)
  if (isOfSet(wish))
    return (wish.results?.projectIds ?? []).map((id, at) => {
      const isBrought = wish === earlier ? newest.includes(at) : !before.includes(id)
      return { id, at: id, projectId: id, isBrought }
    })
  const standing = clipsStandingIn(
    clipsWanted(wish),
    wish.shows,
    earlier.isDone ? [] : earlier.shows,
  )
  // A clip that went before comes back, whatever a plan calls that.
  const isBack = ({ projectId }: StandingClip): boolean =>
    projectId !== undefined && before.length > 0 && !before.includes(projectId)
  return standing.map((clip) => (isBack(clip) ? { ...clip, isBrought: true } : clip))
}

/** The last order in which clips stood otherwise than now, or than a plan leaves them */
function orderBefore({ isDone, made = [], sets = [], before }: Wish): string[] | undefined {
  const isOther = (set: string[]): boolean =>
    set.filter((id) => made.includes(id)).join() !== made.filter((id) => set.includes(id)).join()
  return isDone ? sets.findLast(isOther) : before?.made
}

/** "The robot first, and back to how it was": another version of a clip stands where that was to stand. */
function withVersions(placing: Placing, standing: StandingClip[], facts: Facts): Placing {
  if (!('clips' in placing)) return placing
  const clips = placing.clips.map((id) => {
    const isOpen = wordsBringing(id) !== undefined || filmOf(id) !== undefined
    if (isOpen || standing.some((each) => each.id === id)) return id
    const parts = facts.partsOf(id)
    const version = standing.find(
      ({ projectId, isBrought }) =>
        isBrought && projectId && isSameStory(facts.partsOf(projectId), parts),
    )
    return version?.id ?? id
  })
  return { ...placing, clips }
}

/** What "put it first" speaks of: the clip that an open plan adds, or those that were spoken of last */
function spokenOfIn(earlier: Wish, standing: StandingClip[]): string[] {
  const planned = earlier.isDone ? [] : standing.filter(({ projectId }) => !projectId)
  if (planned.length === 1) return [planned[0]!.id]
  const places = earlier.spokenOf ?? newestOf(earlier)
  return places.flatMap((at) => earlier.results?.projectIds[at] ?? [])
}

/** A wish whose clips stand so; nothing where it isn't known yet which are meant */
function inOrder(
  next: Wish,
  earlier: Wish,
  { placings, left }: Sequence,
  facts: Facts,
): Wish | undefined {
  const isReplacing = clipsThat(next, 'replaced').length > 0
  const plain = standingIn(next, earlier)
  const standing = isReplacing ? plain : asListed(plain, left)
  const spokenOf = spokenOfIn(earlier, standing)
  const films = next.media ?? facts.mediaIds
  const [before, there] = [orderBefore(earlier), thereIn(earlier)?.made]
  const placed = placings.map((each) => withVersions(each, standing, facts))
  const order = standingAs(placed, standing, { spokenOf, before, there, films, facts })
  if (!order) return undefined
  if (isOfSet(next)) {
    const ids = order.map(({ id }) => id)
    const { sets, latest, ...set } = arranged(next, ids, facts)
    // What is said of clips beside their order calls them by their numbers.
    const places = latest?.spoken.places.map((at) => ids.indexOf(next.results!.projectIds[at]!))
    // What went or came back is told with the order.
    return {
      ...set,
      sets: next.isArranged ? next.sets : sets,
      latest: latest && { ...latest, spoken: { ...latest.spoken, places: places! } },
    }
  }
  const { latest } = next
  return { ...standingSo(next, order), latest: latest && asOrdered(latest) }
}

/** Nobody has to be told how to put clips in order that stand so. */
export const asOrdered = (latest: Latest): Latest => ({
  ...latest,
  said: { ...latest.said, subjects: latest.said.subjects.filter((each) => each !== 'sequence') },
  isInSequence: true,
})

/** "3 whole story", where nobody can tell what else is to be done with that: the order of clips doesn't wait for it. */
const isOnlyAsking = ({ latest }: Wish): boolean =>
  latest?.isOfUnknown === true && !latest.said.subjects.includes('delete')

/** What there is where a message tells nothing but an order, and perhaps something that nobody understands */
function onlyOrdered(earlier: Wish, line: string, facts: Facts, left?: string): Wish {
  const changed = changedWish(earlier, line, facts)
  const latest = { ...changed.latest!, ...(left && { undone: [left] }) }
  const said = { ...latest.said, passages: [], subjects: [] }
  if (!earlier.isDone)
    return {
      ...earlier,
      latest: { ...asChange(latest), said, isOfPlanned: true },
      last: { ...earlier, last: undefined },
    }
  const told: Latest = { ...latest, said, acts: ['tool'], isChange: false, missed: undefined }
  return { ...arranged(earlier, earlier.made!, facts), latest: told }
}

/** "The long one first, and make it square": what comes behind an order may speak of the clips that it names. */
function withSpokenOf(wish: Wish, line: string, { placings, left }: Sequence): Wish {
  const { projectIds = [] } = (wish.isDone && wish.results) || {}
  const named = placings.flatMap((each) => ('clips' in each ? each.clips : []))
  const places = [...projectIds.keys()].filter((at) => named.includes(projectIds[at]!))
  const isBehind = line.indexOf(left.slice(0, 10)) > 0
  return isBehind && places.length > 0 ? { ...wish, spokenOf: places } : wish
}

/** What the rest of a message leads to, if it orders anything: "the trumpet too" may do that, whatever it reads like. */
function afterRest(text: string, earlier: Wish, facts: Facts, wishAfter: () => Wish) {
  if (!/\p{L}/u.test(text)) return undefined
  const { acts } = readingOf(text, presentOf(earlier, facts).present)
  // Who agrees to a plan, and wants it in another order, orders nothing but that.
  const isOrder =
    acts.some((act) => !/^(?:chat|go|ask|price|place|state)$/.test(act)) ||
    namesGivenIn(text).given.length > 0
  if (!isOrder && !earlier.isDone) return undefined
  const next = wishAfter()
  return isOrder || !next.isDone || next.isArranged ? next : undefined
}

/** "2. …", and "and …", where nothing stands before it */
const JOINT = /^\W*(?:(?:\d+[.)]+|(?:and|but|then|plus)\b)[\s.]*)+/i

/** "All of them in one long clip, the goat first" */
const JOINING = new RegExp(
  [
    String.raw`\b(?:in|into|as) (?:one|1|a single) (?:\p{L}+ ){0,2}(?:video|vid|clip|film|reel|trailer)\b`,
    String.raw`\b(?:in|into) one(?=\W*$|[,.;!?]| (?:please|pls)\b)`,
    String.raw`\b(?:put|stick|glue|stitch|join|merge|combine|cut|edit)\b[^.!?]*\btogether\b`,
    String.raw`\bone (?:(?:long|wide|big|longer) )*(?:video|vid|film|reel)\b[^.!?]*\b(?:of|from|with)\b`,
    String.raw`\b(?:compilation|trailer|teaser|montage|supercut|best-of) (?:out )?(?:of|from|with)\b`,
    String.raw`\ball (?:\p{L}+ )?in (?:one|it)\b`,
  ].join('|'),
  'iu',
)

/** Of what is put together, only that may stand somewhere itself: "… in one video, and put it at the top" */
const ONLY_THAT: Known = { all: [], named: () => undefined }

/**
 * What else a message wants that tells in which order clips are to stand is done first, and then they stand so. Nothing
 * where it tells none. What puts clips together has an order of its own, and is asked for by itself.
 */
export function withSequence(
  open: Wish,
  written: string,
  facts: Facts,
  wishAfter: (there: Wish, text: string) => Wish,
  isJoining = false,
): Wish | undefined {
  const line = messageLineOf(written)
  if (!maySayOrder(line)) return undefined
  const earlier = { ...asLeft(open), options: undefined }
  const isOfClips = formOf(earlier) === 'clips' && !earlier.baseProject && !earlier.open
  const isTogether = !earlier.isDone && earlier.clips?.some(({ joins }) => joins)
  if (!isOfClips || PROJECT_HEADER.test(written)) return undefined
  const { subjects } = readingOf(line, presentOf(earlier, facts).present)
  const isToJoin = JOINING.test(line)
  const mayJoin = isToJoin || subjects.includes('join')
  const counted = thereIn(earlier)?.results?.projectIds
  const isBesideJoined = isJoining && counted?.some((id) => isPutTogether(id, facts))
  if (isJoining && !isBesideJoined ? !mayJoin : isToJoin) return undefined
  const known = isJoining
    ? ONLY_THAT
    : isTogether
      ? knownAsWhole(earlier, standingIn(earlier), facts)
      : knownByName(standingIn(earlier), facts, counted)
  const sequence = isBesideJoined
    ? orderOfNumbered(line, standingIn(earlier), counted!, facts)
    : sequenceIn(line, known)
  if (!sequence) return undefined
  const left = sequence.left.replace(JOINT, '')
  // Where nothing else is said, nothing is put together: "the goat up one".
  if (!isJoining && mayJoin && /\p{L}/u.test(left)) return undefined
  const more = afterRest(left, earlier, facts, () =>
    wishAfter(withSpokenOf(open, line, sequence), left),
  )
  const next =
    more && !isOnlyAsking(more)
      ? withSequenceKept(earlier, more)
      : onlyOrdered(earlier, line, facts, more && left)
  if (next.latest?.isOfUnknown || formOf(next) !== 'clips') return next
  // "Add the sentence about the roof at the end" speaks of no clip.
  if (more === next && placesNone(sequence.placings, standingIn(next, earlier), [], facts))
    return undefined
  const ordered = inOrder(next, earlier, sequence, facts)
  const titled = next.titled && { ...next.titled, isOnly: false }
  return { ...(ordered ?? { ...next, placings: sequence.placings }), titled }
}
