import type { Stretch } from '../../../choosing/index.ts'
import { tellingStemsIn } from '../../../english/words.ts'
import {
  askedOf,
  isLength,
  lengthNamed,
  LONGEST_CLIP_MS,
  type MarkedPassage,
  ordersSaidIn,
  type PlanLine,
  type Present,
  questionsIn,
  type Reading,
  readingOf,
  type Subject,
  withoutJoin,
  withPlanLines,
} from '../../../requests/index.ts'
import type { PlannedClip } from '../../../runs/brief.ts'
import { toldPartsOf } from '../../../runs/film/run-film.ts'
import { filled, REPLIES } from '../../replies.ts'
import { onlyThose, planFor } from '../finished-clips/results-wish.ts'
import { changedWish } from '../message/changed-wish.ts'
import { placesNamed } from '../named-clips/named-clips.ts'
import { presentOf } from '../named-clips/present.ts'
import { isOfWholeClips } from '../named-clips/whole-clips.ts'
import { joinedPlans } from '../open-plan/joined-plans.ts'
import { plannedAnew } from '../open-plan/planned-anew.ts'
import { planOfSet } from '../open-plan/several-orders.ts'
import {
  changesPlan,
  type Facts,
  formOf,
  type Latest,
  type Results,
  wantsOthers,
  type Wish,
} from '../wish.ts'
import { type ClipCut, clipCutsIn, type NamedClips, type SpokenClip } from './clip-cuts.ts'

/** What an open plan will show of a finished clip that it changes */
function plannedParts({ clips = [], foreseen = [] }: Wish, id: string): Stretch[] | undefined {
  const clip = clips.find(({ projectId }) => projectId === id)
  if (clip?.becomes !== 'changed') return undefined
  const parts = foreseen.find(({ projectId }) => projectId === id)?.parts
  return clip.cut?.parts ?? (parts && toldPartsOf(parts))
}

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

/** Whatever else a name is marked as, "Owen" may only be said in a clip. */
const OF_CLIP =
  /\b(?:ones?|clips?|videos?|versions?|stor(?:y|ies)|number|first|second|third|last|other)\b/i
/** "The same clip" is one that was named before. */
const ANY = /\b(?:same|new|another|each|every)\b/i
/** "Trailer one", "the clip with the dress", "in Priya take out", "Priya's:" */
const CLIP_NAME = new RegExp(
  [
    String.raw`\b(?:the |my |our )?(?:[\p{L}\d'’-]+ ){1,4}?(?:one|clip|video)\b`,
    String.raw`\b(?:the |my |our )?(?:one|clip|video) (?:with|about|of|where) [^,.;:?!]+?(?=[,.;:?!]| (?:and|but|can|could|should|ends?|starts?|goes)\b|$)`,
    String.raw`(?<=\b(?:in|from) )\p{L}+(?= (?:take|cut|leave|drop|lose|remove)\b)`,
    String.raw`(?<=^|[.,;!?] (?:and )?)\p{L}+['’]s(?=:)`,
  ].join('|'),
  'giu',
)

/** So many telling words are no sentence that a clip says by chance. */
const FEWEST_CALLED = 2

/** What clips were asked for, where a message calls them by just that */
function topicsCalled(text: string, { topics = [] }: Results): { start: number; words: string }[] {
  const said = text.toLowerCase()
  return topics.flatMap((topic) => {
    const start = said.indexOf(topic.toLowerCase())
    const isName = start >= 0 && tellingStemsIn(topic).length >= FEWEST_CALLED
    return isName ? { start, words: text.slice(start, start + topic.length) } : []
  })
}

function namesIn({ text, passages }: Reading, there: Wish, facts: Facts): NamedClips {
  const clips = presentOf(there, facts)
  // "The power cut" cuts nothing, and neither does a title that is quoted.
  const isCalled = (words: string): boolean => {
    const name = words.replaceAll(/["“”]/g, '').toLowerCase()
    const names = [...(clips.topics ?? []), ...(/ .* /.test(name) ? clips.titles : [])]
    return names.some((each) => each.toLowerCase().includes(name))
  }
  const marked = passages
    .filter(({ mark }) => /results|kept/.test(mark))
    .filter(({ text: words }) => OF_CLIP.test(words) || isCalled(words))
    .map(({ start, text: words }) => ({ start, words }))
  const isMarked = (start: number, end: number): boolean =>
    marked.some((each) => each.start < end && each.start + each.words.length > start)
  const called = [...text.matchAll(CLIP_NAME)].map(({ index, 0: words }) => ({
    start: index,
    words,
  }))
  const topics = topicsCalled(text, there.results!).filter(({ start }) =>
    called.every((each) => start < each.start || start >= each.start + each.words.length),
  )
  const others = [...called, ...topics].filter(
    ({ start, words }) => !isMarked(start, start + words.length) && !ANY.test(words),
  )
  return [...marked, ...others]
    .toSorted((one, other) => one.start - other.start)
    .flatMap(({ start, words }) => {
      // "One where it rains" is not clip one.
      const places = placesNamed(words.replace(/^one (?=\p{L})/iu, 'the one '), clips)
      const projectIds = places.map((at) => there.results!.projectIds[at]!)
      return places.length > 0 ? { start, end: start + words.length, projectIds } : []
    })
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

const clipNamed = (place: number): MarkedPassage => {
  const text = filled(REPLIES.which.name, { number: place + 1 })
  return { mark: 'results', text, start: 0, likelihood: 1, contrary: 0 }
}

/** One clip with what somebody wants to hear in it, and the others as they are */
function planOfCut(there: Wish, { projectId, cut, added }: ClipCut, latest: Latest, facts: Facts) {
  const place = there.results!.projectIds.indexOf(projectId)
  const looks = { ...latest.said.looks, aspect: undefined, length: undefined, count: undefined }
  const said: Reading = {
    ...latest.said,
    acts: ['change'],
    subjects: [],
    passages: [clipNamed(place)],
    struck: [],
    looks,
  }
  const own: Latest = {
    ...latest,
    acts: said.acts,
    said,
    spoken: { isOfSome: true, places: [place], count: 1 },
    isChange: true,
    isByHand: false,
    missed: undefined,
    inDoubt: undefined,
    doubted: [],
  }
  const meant = onlyThose(there, [projectId], own, facts)
  // Whoever wants it in there wants to hear it, whatever was to stay out, and wherever it is said.
  const named = tellingStemsIn(added)
  const { barred, places } = askedOf(meant.request)
  const letIn = [
    ...barred.filter(({ stems }) => stems.some((stem) => named.includes(stem))),
    ...places.filter(({ isOut }) => !isOut),
  ].map(({ phrase }): PlanLine => ['Ending', phrase])
  const changed = { ...meant, request: withPlanLines(meant.request, letIn), latest: own }
  const plan = planFor(there, meant, [projectId], changed, own)
  const clips = plan.clips?.map((each): PlannedClip =>
    each.becomes === 'changed' ? { ...each, cut } : each,
  )
  return { ...plan, clips, spokenOf: [place] }
}

/** So many times as long as somebody says, a clip is about as long. */
const ABOUT = 1.25

/** Whether a message wants clips in a length that they don't have */
function wantsLength({ said }: Latest, lengthsMs: number[]): boolean {
  const length = lengthNamed(said.passages.filter(isLength), LONGEST_CLIP_MS)
  if (!length || length.leastMs >= LONGEST_CLIP_MS) return false
  return lengthsMs.some((ms) => ms > length.bestMs * ABOUT || ms < length.bestMs / ABOUT)
}

/** Whether what a message says beside its cuts orders anything: talk names nothing. */
const isOrder = ({ said, acts }: Latest): boolean =>
  (said.looks.aspect ?? said.looks.level) !== undefined ||
  wantsOthers({ acts }) ||
  ((changesPlan(acts) || acts.includes('tool')) && said.passages.length > 0)

/** What an order beside the cuts comes to in the same plan; nothing where it changes no clip. */
function planBeside(there: Wish, next: Wish): Wish | undefined {
  if (next.isArranged) return planOfSet(there, next)
  return next.open === 'changed' && next.clips ? next : undefined
}

/** What a message asks beside its cuts is answered, too, and may be asked of all clips. */
function latestOf(ofCuts: Latest, left?: Latest): Latest {
  if (!left || questionsIn(left).length === 0)
    return { ...ofCuts, said: { ...ofCuts.said, questions: undefined } }
  const questions = ofCuts.said.questions ?? left.said.questions ?? [left.said]
  const spoken = { ...ofCuts.spoken, places: [] }
  return { ...ofCuts, spoken, said: { ...ofCuts.said, questions } }
}

/** Done by hand, and by no plan */
const isOfHand = (subject: Subject): boolean => !/^(?:cut|delete|back)$/.test(subject)

/** What a message orders beside its cuts, as a plan for the same clips, or else in its own words */
type Beside = { plan?: Wish; latest?: Latest; undone?: string[] }

function besideCuts(there: Wish, orders: string[], next: Wish | undefined, facts: Facts): Beside {
  if (!next) return {}
  const { latest } = next
  const plan = planBeside(there, next)
  if (plan) return { plan, latest, undone: latest?.undone }
  // "Bigger captions": where that is done by hand, it is said how.
  const isTold = latest!.said.subjects.some(isOfHand)
  const isLeft = (order: string): boolean => isOrder(changedWish(there, order, facts).latest!)
  return { latest, undone: isTold ? undefined : orders.filter(isLeft).map(withoutJoin) }
}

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
  const names = namesIn(latest.said, there, facts).filter(
    ({ start }) => !isOfNew(orderAt(orders, start), present),
  )
  const { text: said, passages } = latest.said
  const refused = passages.flatMap(({ mark, start, text: words }) =>
    mark === 'unwanted' ? { start, end: start + words.length } : [],
  )
  const isOfClips = (sentence: string): boolean =>
    isOfWholeClips(latest.said) || isOfWholeClips(readingOf(sentence, present))
  const told = { orders, refused, isOfClips }
  const { cuts, isSame, isWithin, ...beside } = clipCutsIn(said, clips, names, told)
  if (cuts.length === 0) return undefined
  const rest = withNumbers(beside.rest.join(' '), said, names, there)
  const left = rest ? changedWish(there, rest, facts).latest! : undefined
  const isOfMore = left !== undefined && isOrder(left)
  if (isSame && isOfMore) return wishAfter(earlier, rest)
  const { lengthsMs = [] } = facts.resultsOf(cuts.map(({ projectId }) => projectId))
  if (isSame && earlier.isDone && wantsLength(latest, lengthsMs)) return undefined
  const plans = cuts.map((cut) => planOfCut(there, cut, latest, facts))
  const places = plans.flatMap(({ spokenOf }) => spokenOf)
  // "And make it square" is said of these, but "another one" takes the place of none, and neither is anything
  // that stands before them.
  const isBefore = said.trimStart().startsWith(beside.rest[0] ?? said)
  const spokenOf = isBefore || (left && wantsOthers(left)) ? undefined : places
  const next = isOfMore ? wishAfter({ ...there, spokenOf }, rest) : undefined
  const other = besideCuts(there, beside.rest, next, facts)
  const all: Wish[] = other.plan ? [...plans, other.plan] : plans
  const plan = all.reduce((one, other) => joinedPlans(one, other, facts))
  const ofCuts = latestOf(plans[0]!.latest, left)
  const subjects = other.plan ? [] : (other.latest?.said.subjects.filter(isOfHand) ?? [])
  const read = {
    ...ofCuts,
    said: { ...ofCuts.said, subjects },
    isWithinSentence: isWithin,
    undone: other.undone,
  }
  const own = { ...plan, latest: read, spokenOf: places }
  if (earlier.isDone) return own
  return isSame ? { ...earlier, latest: own.latest } : plannedAnew(earlier, own, facts)
}
