import type { Aspect } from '@kavrix/service-records'

import { messageLineOf } from '../../../../requests/index.ts'
import { clipsThat, isMade, type JoinedClip } from '../../../../runs/brief.ts'
import { filled, REPLIES } from '../../../replies.ts'
import { ofUnknown } from '../../clip-set/arranged.ts'
import { wishWith } from '../../clips-wanted/plan-wanted.ts'
import { mostOf } from '../../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../../clips-wanted/there/planned-clips.ts'
import { isTold } from '../../clips-wanted/there/planned.ts'
import { thereIn } from '../../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../../each-order.ts'
import type { Facts } from '../../facts.ts'
import { isNew } from '../../measures/own-looks.ts'
import { changedWish } from '../../message/changed-wish.ts'
import { namesNone, placesCounted } from '../../named-clips/named-clips.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { planOfSet } from '../../open-plan/several-orders.ts'
import { formOf, type Latest, type Wish } from '../../wish.ts'
import { around } from '../clauses-said.ts'
import { compilationIn, isTeaser } from '../compilations.ts'
import { joinableIn } from '../joinable-clips.ts'
import { lengthIn, lengthWanted } from '../length-wanted.ts'
import { entriesOf } from '../planned-entries.ts'
import { plannedTogether } from '../put-together.ts'
import { shapesWanted } from '../shapes-wanted.ts'
import { eachOnce } from '../stories-found.ts'
import { type Listable, namesKnownIn } from './clips-listed.ts'
import { givesWay, goneBy, type Listed } from './giving-way.ts'
import type { JoinOrder } from './join-order.ts'
import { isJoining, LOOK } from './joining-said.ts'
import { joinsListedIn } from './joins-listed.ts'
import { namesListedIn } from './names-listed.ts'
import { onlyStays } from './only-order.ts'
import { type OrdersCut, ordersCut } from './orders-cut.ts'

/** What becomes of all clips by whatever else a message says, as if that had been sent alone */
function planBeside(earlier: Wish, others: string[], wishAfter: WishAfter) {
  const text = others.filter((each) => !onlyStays(each)).join(' ')
  const next = text ? wishAfter(earlier, text) : earlier
  const isUnknown = next.latest?.isOfUnknown === true || next.open === 'asked'
  const there = thereIn(earlier)
  const plan = next.isArranged && there && !isUnknown ? planOfSet(there, next) : next
  return { next, plan: plan.clips && !isUnknown ? plan : earlier, isUnknown }
}

/** What comes in the places of finished clips by a plan, by the story that it tells or is to tell */
function comingFor(plan: Wish): Map<string, JoinedClip> {
  const entries = plan.isDone ? [] : entriesOf(plan)
  const going = entries.filter(({ becomes, isOut }) => becomes === 'replaced' && !isOut)
  const news = entries.filter(isNew)
  return new Map(
    going.flatMap(({ projectId }, at): [string, JoinedClip][] => {
      const { told } = news[at] ?? {}
      const title = told?.title || told?.topics?.[0]
      if (!told || !title || !projectId) return []
      return [[projectId, { title, parts: isTold(told) ? [told] : [], sought: 1 }]]
    }),
  )
}

/** The clips that there are once all else is done that a message orders */
function listableIn(earlier: Wish, next: Wish, plan: Wish, facts: Facts): Listable {
  const there = thereIn(earlier)
  if (!there) {
    // "All in one instead", where a first plan puts together several
    const [first, ...others] = plannedTogether(earlier)
    const joins = eachOnce([first, ...others].flatMap((clip) => clip?.joins ?? []))
    const whole = others.length > 0 ? { ...earlier, clips: [{ ...first!, joins }] } : earlier
    const known = joinableIn(whole, facts)
    return { ...known, all: known.singles, rest: known.singles }
  }
  const ids = there.results!.projectIds
  const back = next.isArranged ? next.made!.filter((id) => !ids.includes(id)) : []
  // "The interview back, and the last two in one": they are counted as they stand then.
  const isAllThere = back.length > 0 && ids.every((id) => next.made!.includes(id))
  const then = isAllThere ? next.made! : [...ids, ...back]
  const results = back.length > 0 ? facts.resultsOf(then) : there.results
  const present = joinableIn({ ...there, results }, facts)
  const idOf = (at: number): string => present.joins[at]!.projectId!
  const coming = comingFor(plan)
  // "Replace the third, and then all five in one video"
  const known = {
    ...present,
    joins: present.joins.map((join) => coming.get(join.projectId ?? '') ?? join),
  }
  // "Swap the first and last, and put them all together"
  const order = next.isArranged ? next.made! : ids
  const singles = known.singles.toSorted(
    (one, other) => order.indexOf(idOf(one)) - order.indexOf(idOf(other)),
  )
  const without = (ids: string[]): number[] => singles.filter((at) => !ids.includes(idOf(at)))
  const gone = clipsThat(plan, 'replaced').filter((id) => !coming.has(id))
  return { ...known, all: without(gone), rest: without([...gone, ...clipsThat(plan, 'changed')]) }
}

function entriesFor(
  { text, joins }: Listed,
  known: Listable,
  earlier: Wish,
  facts: Facts,
): Entry[] {
  const base = thereIn(earlier) ?? earlier
  const names = namesListedIn(text)
  // "All the upright ones" says nothing of the clip that shows them.
  // A reel of wide clips is wide.
  const look = around(text, names).replaceAll(/\breels?\b/gi, 'clip')
  const { said } = changedWish(base, look, facts).latest!
  const shapes = joins.flatMap((join): Aspect[] => {
    const at = known.joins.indexOf(join)
    return at < 0 ? [] : [known.shapes[at]!]
  })
  const own = mostOf(shapes) ?? mostOf(base.results?.shapes ?? []) ?? '9:16'
  const lasting = lengthWanted(said, joins, base, facts) ?? lengthIn(text)
  const { kind } = compilationIn(text) ?? {}
  return shapesWanted(said, [own]).map((aspect) => ({
    becomes: 'joined',
    joins,
    aspect,
    ...(lasting ? { lasting } : { isAsLong: true }),
    ...(lasting && isTeaser({ kind }) && { compilation: kind }),
  }))
}

/** The new clips of an open plan in whose places others are put together */
function newsInstead(joined: JoinOrder[], plan: Wish, entries: Entry[]): Entry[] {
  const news = plan.isDone ? [] : entries.filter((each) => isMade(each) && !each.projectId)
  return joined.flatMap(({ instead }) =>
    instead ? placesCounted(instead, news.length).map((at) => news[at]!) : [],
  )
}

/** "2, 1 and the dress", from somebody who was asked which ones they want put together */
function orderMeant({ order, latest }: Wish, line: string): string {
  const isAsked = order?.subjects.includes('join') && latest?.isOfUnknown
  const names = isAsked ? namesListedIn(line) : []
  const isList = names.length > 1 && !/\p{L}{4}/u.test(around(line, names))
  // Finished clips alone are chosen by their numbers.
  if (!isList || !names.some(({ text }) => tellingIn(text).length > 0)) return line
  return [`one video of ${line}`, ...(LOOK.exec(order!.text) ?? [])].join(', ')
}

/**
 * What a message makes that lists clips, or stories which none shows yet, to be put together: a clip of just these, while
 * all else that it orders is done as if it had been sent alone. Nothing where nobody can tell what it lists.
 */
export function wishOfListed(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  if (!earlier.goal || formOf(thereIn(earlier) ?? earlier) !== 'clips' || earlier.baseProject)
    return undefined
  const line = orderMeant(earlier, messageLineOf(text))
  return planListed(earlier, line, ordersCut(line), facts, wishAfter)
}

function planListed(
  earlier: Wish,
  line: string,
  { joined, others }: Pick<OrdersCut, 'joined' | 'others'>,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const base = thereIn(earlier) ?? earlier
  if (joined.length === 0) return undefined
  const { next, plan, isUnknown } = planBeside(earlier, others, wishAfter)
  const known = listableIn(earlier, next, plan, facts)
  const lists = joined.map((order) => joinsListedIn(order.text, known, facts))
  if (!lists.every((list) => list !== undefined)) return undefined
  const listed = joined.flatMap((order, at) =>
    lists[at]!.map((joins): Listed => ({ ...order, joins })),
  )
  const gone = listed.flatMap((each) => goneBy(each, known))
  const news = listed.flatMap((each) => entriesFor(each, known, earlier, facts))
  const planned = entriesOf(plan)
  const instead = newsInstead(joined, earlier, planned)
  const entries = planned
    .filter((entry) => !instead.includes(entry) && !givesWay(entry, earlier, news, line))
    .map((entry): Entry => {
      const { projectId = '' } = entry
      return gone.includes(projectId) ? { projectId, becomes: 'replaced' } : entry
    })
  const place = instead[0]
    ? planned.slice(0, planned.indexOf(instead[0])).filter((each) => entries.includes(each)).length
    : entries.findIndex(isNew)
  const own = changedWish(base, joined.map((each) => each.text).join('. '), facts).latest!
  const left = next === earlier ? undefined : next.latest?.undone
  const undone = isUnknown ? others : left
  const latest: Latest = { ...own, ...(undone && { undone }) }
  const all = entries.toSpliced(place < 0 ? entries.length : place, 0, ...news)
  const whole = wishWith({ ...plan, clips: undefined }, all, [], latest, facts)
  return { ...whole, latest: { ...whole.latest!, isTogether: true } }
}

/** "Bring the clips into this order: …", "all of them wide in one go" */
const isOnlyOrdering = (text: string): boolean =>
  /\b(?:in|into) (?:(?:this|that|the following) order|one (?:go|step))\b/i.test(text) &&
  !isJoining(text)

/** Whoever wants clips in one video, in whatever words, is asked which ones where nobody can tell that. */
export function wishTogether(earlier: Wish, text: string, facts: Facts): Wish | undefined {
  const there = thereIn(earlier)
  const base = there ?? earlier
  if (formOf(base) !== 'clips') return undefined
  const latest = changedWish(base, text, facts).latest!
  const { said } = latest
  if (!said.subjects.includes('join') || isOnlyOrdering(said.text)) return undefined
  const order = { text: said.text, isOldGoing: false, isOnlyLeft: false }
  const cut = { joined: [order], others: [] }
  return (
    planListed(earlier, text, cut, facts, (wish) => wish) ??
    (there && { ...ofUnknown(there, latest), order: said })
  )
}

/** What is put together once somebody has chosen which clips they mean */
export function togetherOfChosen(asked: Wish, places: number[], facts: Facts): Wish | undefined {
  const { order } = asked
  const there = thereIn(asked)
  if (!there || !order?.subjects.includes('join')) return undefined
  const chosen = places.map((at) => filled(REPLIES.which.name, { number: at + 1 }))
  const all = [...there.results!.projectIds.keys()]
  const known = { ...joinableIn(there, facts), all, rest: all }
  const names = namesKnownIn(order.text, known, facts).filter((name) => !namesNone(name))
  const text = [
    `one video of ${[...chosen, ...names].join(' and ')}`,
    ...(LOOK.exec(order.text) ?? []),
  ]
  return wishOfListed(there, text.join(', '), facts, (wish) => wish)
}
