import {
  askedOf,
  type AskedTopic,
  clearlySaid,
  countNamed,
  type Form,
  isLength,
  isLookOfSome,
  type Reading,
  lengthNamed,
  LONGEST_CLIP_MS,
  type PlanLine,
  topicNamed,
  topicPhraseOf,
} from '../../requests/index.ts'
import { NOBODY, type Spoken } from '../wish.ts'
import { countAfterwards } from './clip-count.ts'
import { lengthLinesOf } from './length-lines.ts'
import { type Marked, markedIn } from './marked.ts'
import { momentLinesOf, momentsIn } from './moments-wanted.ts'
import { isSame, isTelling } from './named-topics.ts'
import { placeLinesOf } from './place-lines.ts'
import { changeOfPlanned, droppedBeside } from './planned-clips.ts'
import type { PresentPlan } from './present.ts'
import { isNowhere, spokenIn } from './spoken-results.ts'
import { topicLinesOf } from './topic-lines.ts'
import { countByTopics } from './topic-shares.ts'

/** What a message changes of a plan: what it marks, and nothing else. */
export type PlanChange = {
  lines: PlanLine[]
  form?: Form
  /** What else is wanted, of another kind. */
  beside?: Form
  count?: number
  /** The finished clips that it speaks of, where it doesn't speak of all: they are changed by hand. */
  spoken: Spoken
  /** What counts in it, though nobody can tell what it means. */
  doubted: string[]
  /** Nobody can tell whether these are wanted or are to stay out. */
  unclear: AskedTopic[]
}

const FORMS: Form[] = ['clips', 'summary', 'teaser', 'edit']
const NAMES: Record<Form, string> = {
  clips: 'clips',
  summary: 'a summary',
  teaser: 'a teaser',
  edit: 'the whole video',
}

/** Another form than there is: "a teaser instead"; and "one thing of 4 minutes" is no clip. */
function otherFormIn(said: Reading, { present, lengthMs }: PresentPlan): Form | undefined {
  const named = FORMS.find((form) => said.acts.includes(form) && form !== present.form)
  const isCounted = said.passages.some(({ mark }) => mark === 'count')
  if (named ?? (isCounted && present.form !== 'clips')) return named ?? 'clips'
  const length = lengthNamed(said.passages.filter(isLength), lengthMs)
  const isLong = present.form === 'clips' && (length?.leastMs ?? 0) >= LONGEST_CLIP_MS
  return isLong ? 'summary' : undefined
}

/** Pauses and bad takes go, or stay. */
function cutLinesOf({ subjects }: Reading, request: string, isMade: boolean): PlanLine[] {
  if (subjects.includes('slow')) return [['Keeping', 'pauses']]
  const { isPauseless, isRetakeless } = askedOf(request)
  // "I still hear ums": they went with the pauses, as far as they go.
  const isTight = subjects.includes('tight') && !(isMade && isPauseless)
  const isOfTakes = subjects.includes('takes') && !(isMade && isRetakeless)
  return [
    ...(isTight ? [['Taking out', 'pauses'] satisfies PlanLine] : []),
    ...(isOfTakes ? [['Taking out', 'bad takes'] satisfies PlanLine] : []),
  ]
}

type Meant = { said: Reading; marked: Marked; spoken: Spoken }

/** What a message does that speaks of some clips only; nothing where it speaks of all. */
function changeOfSome(
  { said, marked, spoken }: Meant,
  request: string,
  { present, titles }: PresentPlan,
  isOfNewClips: boolean,
): Pick<PlanChange, 'lines' | 'count' | 'doubted'> | undefined {
  if (present.state !== 'made') {
    const change = changeOfPlanned(said, request, marked, spoken, present.count)
    return change && { ...change, doubted: [] }
  }
  const nowhere = marked('results').filter((words) => isNowhere(words, titles))
  const isNobody = nowhere.length > 0 && spoken.places.length === 0
  // A finished one is changed by hand.
  const isByHand = spoken.isOfSome && !isOfNewClips
  return isNobody || isByHand
    ? { lines: [], count: present.count, doubted: isNobody ? nowhere : [] }
    : undefined
}

/** What counts in a message, though no plan can hold it. */
const openIn = (marked: Marked, isSummary: boolean): string[] => [
  // "Don't tell who did it"
  ...marked('unwanted').filter((words) => !isTelling(words) && /\s/.test(words)),
  // "2 summaries": there is one at a time.
  ...(isSummary ? marked('count').filter((words) => (countNamed(words) ?? 1) > 1) : []),
]

/** What a message does that speaks of all clips, or wants further ones. */
function changeOfAll(
  { said, marked, spoken }: Meant,
  request: string,
  plan: PresentPlan,
  otherForm: Form | undefined,
): Pick<PlanChange, 'lines' | 'form' | 'count' | 'doubted'> {
  const { present } = plan
  const isMade = present.state === 'made'
  const { isMore, isOthers, isOfNewClips } = momentsIn(said, present)
  const form = otherForm ?? present.form ?? 'clips'
  const isOtherForm = otherForm !== undefined
  const length = lengthLinesOf(said, request, plan)
  const places = placeLinesOf(request, said.struck, marked)
  const planned = { request, count: present.count, isMade, isMore, isOfNewClips, form }
  const topics = topicLinesOf(said, planned)
  const dropped = isMade ? 0 : droppedBeside(said, marked, spoken)
  const counting = {
    present: present.count && Math.max(1, present.count - dropped),
    isSame: /\bsame\b/i.test(said.text),
    text: said.text,
    isMade,
    isMore,
    isOthers,
    isOtherForm,
    form,
    spoken,
    step: said.looks.count,
  }
  // "Put them together into one"
  const isJoined = !isMade && form === 'edit' && said.subjects.includes('join')
  return {
    lines: [
      ...(otherForm ? [['As', NAMES[otherForm]] satisfies PlanLine] : []),
      ...(isJoined ? [['As', 'one video'] satisfies PlanLine] : []),
      ...topics,
      ...(said.letIn ?? []).map((phrase): PlanLine => ['Ending', phrase]),
      ...places.lines,
      ...length.lines,
      ...cutLinesOf(said, request, isMade),
      ...momentLinesOf(request, isMade, !isOtherForm && isOfNewClips),
    ],
    form: otherForm ?? (length.isSummary ? 'summary' : undefined),
    count: countByTopics(marked, topics, planned) ?? countAfterwards(marked, counting),
    doubted: [...length.doubted, ...places.doubted, ...openIn(marked, form !== 'clips')],
  }
}

/** From here on, nobody doubts that something is to stay out. */
const PLAIN = 0.85

/** "That's not about Sundays", of finished clips that were to be about them, may miss or refuse them. */
const missedOrRefused = ({ passages }: Reading, wanted: AskedTopic[]): AskedTopic[] =>
  passages
    .filter(({ mark, likelihood }) => mark === 'unwanted' && likelihood < PLAIN)
    .filter(({ text }) => wanted.some((topic) => isSame(text, topic)))
    .map(({ text }) => topicNamed(topicPhraseOf(text)))

export function planChangeOf(
  reading: Reading,
  request: string,
  plan: PresentPlan,
  spokenBefore: number[],
): PlanChange {
  const { said, doubted, ...open } = clearlySaid(reading, plan.present)
  const { barred, wanted } = askedOf(request)
  // What is refused already stays out until somebody clearly wants it.
  const unclear = open.unclear.filter(({ phrase }) => !barred.some((each) => isSame(phrase, each)))
  const { present } = plan
  const marked = markedIn(said)
  const isMade = present.state === 'made'
  const either = isMade ? missedOrRefused(said, wanted) : []
  if (either.length > 0)
    return { lines: [], count: present.count, spoken: NOBODY, doubted, unclear: either }
  const { isOfNewClips } = momentsIn(said, present)
  const spoken =
    isLookOfSome(said) && !isOfNewClips
      ? { ...NOBODY, isOfSome: true, count: 1 }
      : spokenIn(said, plan, spokenBefore)
  const ofSome = changeOfSome({ said, marked, spoken }, request, plan, isOfNewClips)
  if (ofSome) return { ...ofSome, spoken, doubted: [...doubted, ...ofSome.doubted], unclear }

  const otherForm = otherFormIn(said, plan)
  // "And a teaser too": a plan is of one kind.
  if (!isMade && otherForm && said.acts.includes('more') && !said.acts.includes('change'))
    return { lines: [], count: present.count, spoken, doubted, unclear, beside: otherForm }
  const change = changeOfAll({ said, marked, spoken }, request, plan, otherForm)
  return { ...change, spoken, doubted: [...doubted, ...change.doubted], unclear }
}
