import { ordersSaidIn, type Present, readingOf } from '../../../requests/index.ts'
import { filled, REPLIES } from '../../replies.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { isOfWholeClips } from '../clips-spoken-of/whole-clips.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import { plannedAnew } from '../open-plan/planned-anew.ts'
import { formOf, type Latest, wantsOthers, type Wish } from '../wish.ts'
import { clipCutsIn, type NamedClips } from './clip-cuts.ts'
import { clipsCalledOf, namesIn } from './clips-called.ts'
import type { ClipCut, SpokenClip } from './cut-told.ts'
import { besideCuts, isOfHand, isOrder, latestOf, wantsLength } from './orders-beside.ts'
import { planOfCut } from './plan-of-cut.ts'
import { plannedParts } from './planned-parts.ts'

/** The finished clips, the likeliest to be spoken of first, each as an open plan would leave it */
function clipsSpoken(there: Wish, plan: Wish | undefined, facts: Facts): SpokenClip[] {
  const { results, spokenOf = [], newest = [] } = there
  const { projectIds, titles, topics = [] } = results!
  const clips = projectIds.flatMap((projectId, at) => {
    const planned = plan && plannedParts(plan, projectId)
    const sentences = facts.spokenNear(projectId, planned)
    if (!sentences?.some(({ isShown }) => isShown)) return []
    const near = [planned !== undefined, spokenOf.includes(at), newest.includes(projectId)]
    const worth = near.reduce((sum, is) => 2 * sum + Number(is), 0)
    const name = `${titles[at]} ${topics[at] ?? ''}`
    // Beside a plan, only what that changes is spoken of.
    const isSpokenOf = plan ? planned !== undefined : worth > 0
    return { projectId, name, sentences, isSpokenOf, worth }
  })
  return clips.toSorted((one, other) => other.worth - one.worth)
}

const orderAt = (orders: string[], start: number): string => {
  let end = 0
  return orders.find((order) => (end += order.length) > start) ?? ''
}

/** "I'd also like one with the taxi driver" names no clip that is there. */
function isOfNew(order: string, present: Present): boolean {
  const { acts, passages } = readingOf(order, present)
  return acts.includes('more') && passages.every(({ mark }) => !/results|kept/.test(mark))
}

/** What is said beside the cuts, with the numbers of the clips that it names */
const withNumbers = (rest: string, text: string, names: NamedClips, { results }: Wish): string =>
  names.reduce((left, { start, end, projectIds: [id, ...others] }) => {
    const number = results!.projectIds.indexOf(id!) + 1
    const name = filled(REPLIES.which.name, { number })
    return others.length > 0 ? left : left.replace(text.slice(start, end), name)
  }, rest)

/**
 * What a message makes of where finished clips begin and end, and of what is said in them; nothing where it
 * speaks of none of that. What else it orders is planned with it.
 */
export function wishOfCuts(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: (wish: Wish, order: string) => Wish,
): Wish | undefined {
  const there = earlier.isDone ? earlier : earlier.before
  if (!there?.isDone || !there.results || formOf(there) !== 'clips') return undefined
  const latest = changedWish(there, text, facts).latest!
  const clips = clipsSpoken(there, earlier.isDone ? undefined : earlier, facts)
  const { present } = presentOf(there, facts)
  const orders = ordersSaidIn(latest.said.text, present)
  const names = namesIn(latest.said, clipsCalledOf(there, facts), facts).filter(
    ({ start }) => !isOfNew(orderAt(orders, start), present),
  )
  const { text: said, passages } = latest.said
  const refused = passages.flatMap(({ mark, start, text: words }) =>
    mark === 'unwanted' ? { start, end: start + words.length } : [],
  )
  const isOfClips = (sentence: string): boolean =>
    isOfWholeClips(latest.said) || isOfWholeClips(readingOf(sentence, present))
  const told = { orders, refused, isOfClips }
  const { cuts, isSame, parted, ...beside } = clipCutsIn(said, clips, names, told)
  if (cuts.length === 0) return undefined
  const rest = withNumbers(beside.rest.join(' '), said, names, there)
  const left = rest ? changedWish(there, rest, facts).latest! : undefined
  if (isSame && left && isOrder(left)) return wishAfter(earlier, rest)
  const { lengthsMs = [] } = facts.resultsOf(cuts.map(({ projectId }) => projectId))
  if (isSame && earlier.isDone && wantsLength(latest, lengthsMs)) return undefined
  const isBefore = said.trimStart().startsWith(beside.rest[0] ?? said)
  const own = wishWithCuts(
    there,
    latest,
    { cuts, parted, orders: beside.rest, rest, isBefore },
    facts,
    wishAfter,
  )
  if (!own || earlier.isDone) return own
  return isSame ? { ...earlier, latest: own.latest } : plannedAnew(earlier, own, facts)
}

type Cuts = {
  cuts: ClipCut[]
  parted?: string[]
  /** What else a message orders, each thing by itself and all of it with the numbers of the clips that it names */
  orders: string[]
  rest: string
  /** That stands before all that it says of sentences. */
  isBefore: boolean
}

/** A plan for what is known to be cut, and for all else that its message orders */
export function wishWithCuts(
  there: Wish,
  latest: Latest,
  { cuts, parted, orders, rest, isBefore }: Cuts,
  facts: Facts,
  wishAfter: (wish: Wish, order: string) => Wish,
): Wish | undefined {
  const left = rest ? changedWish(there, rest, facts).latest! : undefined
  const plans = cuts.map((cut) => planOfCut(there, cut, latest, facts))
  // Nobody chooses the sentences of a summary one by one.
  if (plans.some(({ clips }) => !clips)) return undefined
  const places = plans.flatMap(({ spokenOf }) => spokenOf)
  // "And make it square" is said of these, but "another one" takes the place of none, and neither is anything
  // that stands before them.
  const spokenOf = isBefore || (left && wantsOthers(left)) ? undefined : places
  const next = left && isOrder(left) ? wishAfter({ ...there, spokenOf }, rest) : undefined
  const other = besideCuts(there, orders, next, facts)
  const all: Wish[] = other.plan ? [...plans, other.plan] : plans
  const plan = all.reduce((one, other) => joinedPlans(one, other, facts))
  const ofCuts = latestOf(plans[0]!.latest, left)
  const subjects = other.plan ? [] : (other.latest?.said.subjects.filter(isOfHand) ?? [])
  const read = {
    ...ofCuts,
    said: { ...ofCuts.said, subjects },
    parted,
    undone: other.undone,
  }
  return { ...plan, latest: read, spokenOf: places }
}
