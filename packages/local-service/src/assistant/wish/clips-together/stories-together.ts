import { firstOrderOf, messageLineOf, type Reading, shapeOfPlace } from '../../../requests/index.ts'
import { isPutOff } from '../clips-first.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { isPlanned, mostOf } from '../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { firstWishOf } from '../message/first-wish.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { withTeaser } from '../teaser-beside.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { besideSummary } from './beside-summary.ts'
import { type Joinable, joinableIn } from './joinable-clips.ts'
import { besideIn, isHeader, isOfTeaser } from './orders-beside.ts'
import { entriesOf, isTakenIn } from './planned-entries.ts'
import { shapesWanted } from './shapes-wanted.ts'
import { ordersApartIn } from './stories-ordered.ts'
import { type Together, togetherIn } from './together-ordered.ts'

const NOTHING: Joinable = { joins: [], names: { titles: [] }, shapes: [], usual: [], singles: [] }

/** How long a clip is to be; what is said of that behind other words is read by itself. */
const lengthIn = (order: string): string | undefined =>
  [order, ...order.split(/[,.;]/).map((part) => `1 clip, ${part}`)]
    .map((each) => firstOrderOf(each).length?.phrase)
    .find(Boolean)

/** The clip that an order wants, in each of its shapes */
function entriesFor({ order, joins, like }: Together, plan: Wish, all: Reading): Entry[] {
  const { said } = firstOrderOf(order)
  const shapes = plan.isDone ? plan.results!.shapes : []
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  const ofAll = all.looks.aspect === 'own' ? undefined : all.looks.aspect
  const own = like?.aspect ?? mostOf(shapes) ?? ofPlan ?? ofAll ?? shapeOfPlace(all.text) ?? '9:16'
  const lasting = lengthIn(order) ?? like?.lasting
  // "For YouTube" is said of a new one, and of one that was planned, perhaps as a further shape.
  const wanted = shapesWanted(said, like ? [own] : [])
  return (wanted.length > 0 ? wanted : [own]).map((aspect): Entry => ({
    becomes: 'joined',
    joins,
    aspect,
    ...(lasting ? { lasting } : { isAsLong: true }),
  }))
}

/** "Everything with the dog in it, so the boat and the cards": nobody has listed all of it. */
const EVERYTHING = /\b(?:every\w*|whenever|all (?:of )?(?:the|his|her|their|our|my) \w+)\b/i
const REFUSING = /^\W*(?:no+|nope|not|wrong|actually)\b/i

/** Whether a clip of an open plan gives way to one that shows the same among others */
function givesWay(entry: Entry, earlier: Wish, together: Together[], text: string): boolean {
  if (earlier.isDone || !earlier.goal) return false
  const parts = together.flatMap(({ joins, like }) =>
    joins.filter((each) => entry.joins !== undefined || !like?.joins?.includes(each)),
  )
  if (entry.joins) return REFUSING.test(text) || entry.joins.some((each) => parts.includes(each))
  return isPlanned(entry, earlier) && isTakenIn(entry, earlier, parts)
}

/** What a message puts together, and what else it orders */
type Parted = { together: Together[]; teasers: string[]; others: string[]; isFirst: boolean }

function partedIn(line: string, earlier: Wish, facts: Facts): Parted | undefined {
  const known = earlier.goal ? joinableIn(earlier, facts) : NOTHING
  const orders = ordersApartIn(line).filter((order, _, all) => !isHeader(order, all))
  const found = orders.map((order) => togetherIn(order, known, earlier, facts))
  const together = found.flatMap((each) => each ?? [])
  const left = orders.filter((_, at) => !found[at])
  const teasers = left.filter((order) => isOfTeaser(order, earlier))
  const others = besideIn(
    left.filter((order) => !teasers.includes(order)),
    earlier,
    facts,
  )
  const [first] = together
  if (!first) return undefined
  // A single clip of one thing, or of anything, sums up the film.
  const isAlone = others.length + teasers.length + together.length === 1
  const isOfFilm = first.joins.length < 2 || EVERYTHING.test(line)
  const isSummary = isOfFilm && firstOrderOf(first.order).form === 'summary'
  if (isAlone && (earlier.goal ? !first.isNamed : isSummary)) return undefined
  return { together, teasers, others, isFirst: !earlier.goal && found[0] !== undefined }
}

/** The plans for what else a message orders, or what there is where that is nothing; none where one of them is a question */
function plansFor(
  others: string[],
  earlier: Wish,
  facts: Facts,
  wishAfter: WishAfter,
): Wish[] | undefined {
  const there = thereIn(earlier)
  const plans = others.map((order) => wishAfter(earlier, order))
  if (plans.some(({ latest, open }) => latest?.isOfUnknown || open === 'asked')) return undefined
  if (plans.length === 0) return [earlier]
  return plans.map((plan) => (plan.isArranged && there ? planOfSet(there, plan) : plan))
}

/** Once a summary or a teaser is made, it is a clip into which others may come. */
const asClips = (wish: Wish): Wish =>
  wish.isDone && wish.results && /^(?:summary|teaser)$/.test(formOf(wish) ?? '')
    ? { ...wish, goal: 'CLIPS', request: '', count: wish.results.projectIds.length }
    : wish

/**
 * What a message makes that wants stories in one clip which none shows yet, perhaps with some that there are: a plan for
 * that clip, beside whatever else it orders. Nothing where it puts only finished clips together, or sums up the film.
 */
export function wishOfStoriesTogether(
  given: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const line = messageLineOf(text)
  const earlier = asClips(given)
  const there = thereIn(earlier)
  const summary = besideSummary(earlier, line, facts)
  if (summary) return wishAfter(summary, text)
  const isOfClips = !earlier.goal || formOf(there ?? earlier) === 'clips'
  const isOfOthers = earlier.baseProject || earlier.open === 'asked' || isPutOff(line)
  const parted = isOfClips && !isOfOthers ? partedIn(line, earlier, facts) : undefined
  const plans = parted && plansFor(parted.others, earlier, facts, wishAfter)
  if (!plans) return undefined
  const { together, teasers, others, isFirst } = parted
  const first = firstWishOf(earlier, line, facts)
  const whole = earlier.goal ? changedWish(there ?? earlier, line, facts).latest! : first.latest!
  const [plan] = plans as [Wish]
  const planned = plans.flatMap(entriesOf)
  const entries = planned.filter((each) => !givesWay(each, earlier, together, line))
  const news = together.flatMap((each) => entriesFor(each, plan, whole.said))
  const gone = planned.findIndex((each) => !entries.includes(each))
  const place = isFirst ? 0 : gone < 0 ? entries.length : gone
  // What is put together is looked for by itself.
  const passages = plans.flatMap((each) =>
    others.length > 0 ? (each.latest?.said.passages ?? []) : [],
  )
  const latest: Latest = { ...whole, beside: undefined, said: { ...whole.said, passages } }
  const base: Wish = plan.goal ? plan : { ...first, request: '1 clip', goal: 'CLIPS' }
  const wish = wishWith(base, entries.toSpliced(place, 0, ...news), [], latest, facts)
  const next = teasers.reduce((all, order) => withTeaser(all, order, facts), wish)
  return { ...next, latest: { ...wish.latest!, isTogether: true } }
}
