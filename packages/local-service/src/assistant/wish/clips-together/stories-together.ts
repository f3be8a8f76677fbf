import {
  firstOrderOf,
  likeOf,
  messageLineOf,
  type Reading,
  readingOf,
  shapeOfPlace,
} from '../../../requests/index.ts'
import { isMade, type JoinedClip, type PlannedClip } from '../../../runs/brief.ts'
import { isPutOff } from '../clips-first.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { isPlanned, mostOf } from '../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { firstWishOf } from '../message/first-wish.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { changesPlan, formOf, type Latest, type Wish } from '../wish.ts'
import { type Joinable, joinableIn } from './joinable-clips.ts'
import { entriesOf, isAmong } from './planned-entries.ts'
import { shapesWanted } from './shapes-wanted.ts'
import { eachOnce, joinNamed, joinsNamed } from './stories-found.ts'
import {
  ordersApartIn,
  storiesAddedIn,
  storiesAlsoIn,
  storyNamesIn,
  wantsStoriesTogether,
} from './stories-ordered.ts'

type Known = Pick<Joinable, 'joins' | 'names'>
const NOTHING: Known = { joins: [], names: { titles: [] } }

/** An order with what it puts together; it names some of that, or else wants the strongest stories. */
type Together = { order: string; joins: JoinedClip[]; isNamed: boolean; like?: PlannedClip }

const isSought = ({ sought }: JoinedClip): boolean => sought !== undefined

/** What an open plan puts together */
const joinedIn = (plan: Wish): PlannedClip | undefined =>
  plan.isDone ? undefined : plan.clips?.find(({ joins }) => joins)

/** The clip into which stories are to come: one that a text names, the one that is planned of several, or the only one */
function clipMeant(names: string[], known: Known, plan: Wish, facts: Facts): JoinedClip[] {
  const joined = joinedIn(plan)?.joins
  if (joined) return joined
  const [own] = names.flatMap((text) => joinNamed({ text, start: 0 }, known, facts) ?? [])
  if (own && !isSought(own)) return [own]
  return plan.isDone || known.joins.length > 1 ? [] : known.joins
}

/** "Add the locks bit to the october clip": a clip that shows all of this */
function addedTo(order: string, known: Known, plan: Wish, facts: Facts): Together | undefined {
  const joined = joinedIn(plan)
  const isOnly = joined && plan.clips!.filter(isMade).length === 1
  const added = storiesAddedIn(order)
  const names = added?.names ?? (isOnly ? storiesAlsoIn(order) : [])
  if (names.length === 0) return undefined
  const into = clipMeant(added ? [added.target, added.before] : [], known, plan, facts)
  const stories = names.flatMap((name) => joinNamed(name, known, facts) ?? [])
  // What lies in the story of that clip is a sentence of it.
  const isOfOthers = stories.length === names.length && !stories.some((each) => into.includes(each))
  if (into.length === 0 || !isOfOthers || !stories.some(isSought)) return undefined
  const joins = eachOnce(added?.isFirst ? [...stories, ...into] : [...into, ...stories])
  return { order, joins, isNamed: true, like: joined }
}

const THEM = /\b(?:them|these|those|clips|ones|both|everything|it)\b/i

/** What an order puts together of stories that no clip shows yet; nothing where it wants something else */
function togetherIn(order: string, known: Known, plan: Wish, facts: Facts): Together | undefined {
  const added = plan.goal && addedTo(order, known, plan, facts)
  if (added) return added
  if (!wantsStoriesTogether(order)) return undefined
  // "The best of the bee lady" is whatever she tells.
  const { about, form } = firstOrderOf(order)
  const names = about.length === 0 ? [] : storyNamesIn(order)
  if (names.length === 0 && form !== 'summary') return undefined
  // "All of them in one"
  if (names.length === 0 && plan.goal && THEM.test(order)) return undefined
  const joins = joinsNamed(order, names, known, facts)
  // Beside clips that are there, a name that no story tells may be that of one of these.
  const isUnknown = ({ title, parts }: JoinedClip): boolean =>
    title !== '' && parts.length === 0 && !likeOf(title)
  if (plan.goal && joins.some(isUnknown)) return undefined
  return joins.some(isSought) ? { order, joins, isNamed: names.length > 0 } : undefined
}

const FORGOTTEN = /\b(?:forgot|forgotten|missed|missing|left out)\b/i
/** "Not the august one": another one comes for it, which is told next. */
const REFUSED = /^\W*(?:(?:no+|nope|but)\W+)*not (?=the|that|this)/i

/** What else a message orders, as one text */
function besideIn(orders: string[], earlier: Wish, facts: Facts): string {
  const isOrder = (order: string): boolean => {
    if (!earlier.goal) {
      const { about, count } = firstOrderOf(order)
      return about.length > 0 || count !== undefined
    }
    const { acts } = readingOf(order, presentOf(earlier, facts).present)
    return !FORGOTTEN.test(order) && (changesPlan(acts) || acts.includes('tool'))
  }
  const isOpen = earlier.goal !== undefined && !earlier.isDone
  return orders
    .map((order) => (isOpen ? order.replace(REFUSED, 'drop ') : order))
    .filter(isOrder)
    .join('. ')
}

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
  return shapesWanted(said, [own]).map((aspect): Entry => ({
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
  const parts = together.flatMap(({ joins }) => joins)
  if (entry.joins) return REFUSING.test(text) || entry.joins.some((each) => parts.includes(each))
  return isPlanned(entry, earlier) && isAmong(entry, parts)
}

/**
 * What a message makes that wants stories in one clip which none shows yet, perhaps with some that there are: a plan for
 * that clip, beside whatever else it orders. Nothing where it puts only finished clips together, or sums up the film.
 */
export function wishOfStoriesTogether(
  earlier: Wish,
  text: string,
  facts: Facts,
  wishAfter: WishAfter,
): Wish | undefined {
  const line = messageLineOf(text)
  const there = thereIn(earlier)
  const isOfClips = !earlier.goal || formOf(there ?? earlier) === 'clips'
  if (earlier.baseProject || earlier.open === 'asked' || !isOfClips || isPutOff(line))
    return undefined
  const known = earlier.goal ? joinableIn(earlier, facts) : NOTHING
  const orders = ordersApartIn(line)
  const found = orders.map((order) => togetherIn(order, known, earlier, facts))
  const together = found.flatMap((each) => each ?? [])
  const others = besideIn(
    orders.filter((_, at) => !found[at]),
    earlier,
    facts,
  )
  const [first] = together
  if (!first) return undefined
  // A single clip of one thing, or of anything, sums up the film.
  const isAlone = !others && together.length === 1
  const isOfFilm = first.joins.length < 2 || EVERYTHING.test(line)
  const isSummary = isOfFilm && firstOrderOf(first.order).form === 'summary'
  if (isAlone && (earlier.goal ? !first.isNamed : isSummary)) return undefined
  const next = others ? wishAfter(earlier, others) : earlier
  if (next.latest?.isOfUnknown || next.open === 'asked') return undefined
  const plan = next.isArranged && there ? planOfSet(there, next) : next
  const whole = earlier.goal
    ? changedWish(there ?? earlier, line, facts).latest!
    : firstWishOf(earlier, line, facts).latest!
  const planned = entriesOf(plan)
  const entries = planned.filter((each) => !givesWay(each, earlier, together, line))
  const news = together.flatMap((each) => entriesFor(each, plan, whole.said))
  const passages = others ? (next.latest?.said.passages ?? []) : []
  const latest: Latest = { ...whole, beside: undefined, said: { ...whole.said, passages } }
  const base: Wish = plan.goal
    ? plan
    : { ...firstWishOf(earlier, line, facts), request: '1 clip', goal: 'CLIPS' }
  const isFirst = !earlier.goal && found[0] !== undefined
  const place = isFirst ? 0 : planned.findIndex((each) => !entries.includes(each))
  const clips = entries.toSpliced(place < 0 ? entries.length : place, 0, ...news)
  const wish = wishWith(base, clips, [], latest, facts)
  return { ...wish, latest: { ...wish.latest!, isTogether: true } }
}
