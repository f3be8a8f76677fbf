import { firstOrderOf, messageLineOf, type Reading, shapeOfPlace } from '../../../requests/index.ts'
import { asClips, isPutOff } from '../clips-first.ts'
import { wishWith } from '../clips-wanted/plan-wanted.ts'
import { mostOf } from '../clips-wanted/shown/look-of-plan.ts'
import type { Entry } from '../clips-wanted/there/planned-clips.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { WishAfter } from '../each-order.ts'
import type { Facts } from '../facts.ts'
import { changedWish } from '../message/changed-wish.ts'
import { firstWishOf } from '../message/first-wish.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import { formOf, type Latest, type Wish } from '../wish.ts'
import { besideSummary } from './beside-summary.ts'
import type { Together } from './compilations-ordered.ts'
import { type CompilationOrdered, isTeaser, USUAL_TEASER } from './compilations.ts'
import { type Joinable, joinableIn } from './joinable-clips.ts'
import { lengthIn } from './length-wanted.ts'
import { givesWay } from './listed/giving-way.ts'
import { joinsListedIn } from './listed/joins-listed.ts'
import { ordersCut } from './listed/orders-cut.ts'
import { withSameTold } from './listed/same-stories.ts'
import { besideIn } from './orders-beside.ts'
import { entriesOf } from './planned-entries.ts'
import { shapesWanted } from './shapes-wanted.ts'
import { strongestIn, togetherIn } from './together-ordered.ts'

const NOTHING: Joinable = { joins: [], names: { titles: [] }, shapes: [], usual: [], singles: [] }

/** Where nobody says how long it is to be */
const USUAL = { teaser: USUAL_TEASER, trailer: USUAL_TEASER, summary: 'up to 60 seconds' }

/** The clip that an order wants, in each of its shapes */
function entriesFor(
  { order, joins, like, compilation }: Together,
  plan: Wish,
  all: Reading,
): Entry[] {
  const { said } = firstOrderOf(order)
  const shapes = plan.isDone ? plan.results!.shapes : []
  const ofPlan = plan.aspect === 'own' ? undefined : plan.aspect
  const ofAll = all.looks.aspect === 'own' ? undefined : all.looks.aspect
  const own = like?.aspect ?? mostOf(shapes) ?? ofPlan ?? ofAll ?? shapeOfPlace(all.text) ?? '9:16'
  const kind = compilation?.kind
  const usual = kind && kind !== 'bestOf' ? USUAL[kind] : undefined
  const lasting = lengthIn(order) ?? like?.lasting ?? usual
  // "For YouTube" is said of a new one, and of one that was planned, perhaps as a further shape.
  const wanted = shapesWanted(said, like ? [own] : [])
  const entries = (wanted.length > 0 ? wanted : [own]).map((aspect): Entry => ({
    becomes: 'joined',
    joins,
    aspect,
    ...(lasting ? { lasting } : { isAsLong: true }),
    ...(kind && { compilation: kind }),
  }))
  const others = joins.map((each) => (each.sought ? { ...each, isOther: true } : each))
  return Array.from({ length: compilation?.count ?? 1 }, (_, at) =>
    at > 0 || compilation?.isFurther
      ? entries.map((each) => ({ ...each, joins: others }))
      : entries,
  ).flat()
}

/** "Everything with the dog in it, so the boat and the cards": nobody has listed all of it. */
const EVERYTHING = /\b(?:every\w*|whenever|all (?:of )?(?:the|his|her|their|our|my) \w+)\b/i
/** "Make it a teaser of 10 seconds", of a finished one, is no further one. */
function isOfSame({ kind, isFurther }: CompilationOrdered, there: Wish): boolean {
  const form = formOf(there)
  const isKind = form === (kind === 'teaser' || kind === 'trailer' ? 'teaser' : 'summary')
  return isKind && !isFurther
}

/** What a message puts together, and what else it orders */
type Parted = { together: Together[]; others: string[]; isFirst: boolean }

/** "And a short teaser, too": one more beside what is planned */
const ADDED =
  /^\W*(?:(?:oh|ok|okay|great|perfect|lovely)\W+)*(?:and|also|plus|now|then)\b|\b(?:also|too|as well|another|in addition|one more|on top|beside)\b/i

type Found = { together: Together[]; left: string[]; isFirst: boolean }

/** What a first message lists to be put together, beside all else that it orders; nothing where nobody can tell all of that */
function listedFirst(line: string, earlier: Wish, facts: Facts): Found | undefined {
  const { joined, others, isFirst } = withSameTold(ordersCut(line))
  const found = joined.map(({ text: order }) => {
    const lists = joinsListedIn(order, { ...NOTHING, all: [], rest: [] }, facts)
    return (
      lists?.map((joins): Together => ({ order, joins, isNamed: true })) ??
      strongestIn(order) ??
      togetherIn(order, NOTHING, earlier, facts)
    )
  })
  if (found.length === 0 || !found.every((each) => each !== undefined)) return undefined
  const beside = others.map((order) => togetherIn(order, NOTHING, earlier, facts))
  return {
    together: [...found.flat(), ...beside.flatMap((each) => each ?? [])],
    left: others.filter((_, at) => !beside[at]),
    isFirst,
  }
}

function foundIn(line: string, earlier: Wish, facts: Facts): Found {
  const known = earlier.goal ? joinableIn(earlier, facts) : NOTHING
  const { joined, others } = ordersCut(line)
  const orders = [...joined.map((each) => each.text), ...others]
  const found = orders.map((order) => togetherIn(order, known, earlier, facts))
  return {
    together: found.flatMap((each) => each ?? []),
    left: orders.filter((_, at) => !found[at]),
    isFirst: found[0] !== undefined,
  }
}

function partedIn(line: string, earlier: Wish, given: Wish, facts: Facts): Parted | undefined {
  const listed = earlier.goal ? undefined : listedFirst(line, earlier, facts)
  const { together, left, isFirst } = listed ?? foundIn(line, earlier, facts)
  const others = besideIn(left, earlier, facts)
  const [first] = together
  if (!first) return undefined
  const { compilation, joins, isNamed } = first
  const isAmong = thereIn(earlier) ?? earlier.clips?.find((clip) => clip.compilation)
  const isBeside =
    compilation !== undefined &&
    !isOfSame(compilation, given) &&
    (isAmong !== undefined || ADDED.test(line))
  // A single clip of one thing, or of anything, sums up the film.
  const isOfFilm = joins.length < 2 || EVERYTHING.test(line)
  const isTold =
    (compilation && isTeaser(compilation)) || firstOrderOf(first.order).form === 'summary'
  const isAlone = others.length + together.length === 1
  if (isAlone && (earlier.goal ? !isNamed && !isBeside : isOfFilm && isTold)) return undefined
  return { together, others, isFirst: !earlier.goal && isFirst }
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
  const isDone = given.isDone && given.results && /^(?:summary|teaser)$/.test(formOf(given) ?? '')
  const earlier = isDone ? asClips(given) : given
  const there = thereIn(earlier)
  const summary = besideSummary(earlier, line, facts)
  if (summary) return wishAfter(summary, text)
  const isOfClips = !earlier.goal || formOf(there ?? earlier) === 'clips'
  const isOfOthers = earlier.baseProject || earlier.open === 'asked' || isPutOff(line)
  const parted = isOfClips && !isOfOthers ? partedIn(line, earlier, given, facts) : undefined
  const plans = parted && plansFor(parted.others, earlier, facts, wishAfter)
  if (!plans) return undefined
  const { together, others, isFirst } = parted
  const first = firstWishOf(earlier, line, facts)
  const whole = earlier.goal ? changedWish(there ?? earlier, line, facts).latest! : first.latest!
  const [plan] = plans as [Wish]
  const planned = plans.flatMap(entriesOf)
  const news = together.flatMap((each) => entriesFor(each, plan, whole.said))
  const entries = planned.filter((each) => !givesWay(each, earlier, news, line))
  const gone = planned.findIndex((each) => !entries.includes(each))
  const place = isFirst ? 0 : gone < 0 ? entries.length : gone
  // What is put together is looked for by itself.
  const passages = plans.flatMap((each) =>
    others.length > 0 ? (each.latest?.said.passages ?? []) : [],
  )
  const latest: Latest = { ...whole, beside: undefined, said: { ...whole.said, passages } }
  const base: Wish = plan.goal ? plan : { ...first, request: '1 clip', goal: 'CLIPS' }
  const wish = wishWith(base, entries.toSpliced(place, 0, ...news), [], latest, facts)
  return { ...wish, latest: { ...wish.latest!, isTogether: true } }
}
