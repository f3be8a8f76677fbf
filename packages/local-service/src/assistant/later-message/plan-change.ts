import {
  type Act,
  askedOf,
  type AskedTopic,
  countNamed,
  type Form,
  isLength,
  type LaterReading,
  lengthNamed,
  LONGEST_CLIP_MS,
  type PlanLine,
  withPlanLines,
} from '../../requests/index.ts'
import { clearlySaid } from './clearly-said.ts'
import { countAfterwards, furtherIn } from './clip-count.ts'
import { lengthLinesOf } from './length-lines.ts'
import { type Marked, markedIn } from './marked.ts'
import { placeLinesOf } from './place-lines.ts'
import { changeOfPlanned } from './planned-clips.ts'
import type { PresentPlan } from './present.ts'
import { isNowhere, type Spoken, spokenIn } from './spoken-results.ts'
import { isTelling, topicLinesOf } from './topic-lines.ts'
import { countWithout, sharedCountIn } from './topic-shares.ts'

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

/** "One longer video would be better than four little ones" */
const ONE_FILM =
  /\bone (?:single|long|longer|big|bigger|proper) (?:video|film|movie|one|piece)\b|\bone (?:video|film|movie)\b[^.!?]*\b(?:instead|rather|better|than|not)\b|\b(?:instead|rather|not clips)\b[^.!?]*\bone (?:video|film|movie)\b/i

/** Another form than there is: "a teaser instead"; and "one thing of 4 minutes" is no clip. */
function otherFormIn(said: LaterReading, { present, lengthMs }: PresentPlan): Form | undefined {
  const told = FORMS.find((form) => said.acts.includes(form) && form !== present.form)
  // "Rather the whole video, without the silences"
  const isWhole = said.subjects.includes('tight') && /\b(?:whole|entire)\b/i.test(said.text)
  const isOneFilm = present.form === 'clips' && present.count !== 1 && ONE_FILM.test(said.text)
  const implied = isWhole && present.form !== 'edit' ? 'edit' : isOneFilm ? 'summary' : undefined
  const named = told ?? implied
  const isCounted = said.passages.some(({ mark }) => mark === 'count')
  if (named ?? (isCounted && present.form !== 'clips')) return named ?? 'clips'
  const length = lengthNamed(said.passages.filter(isLength), lengthMs)
  const isLong = present.form === 'clips' && (length?.leastMs ?? 0) >= LONGEST_CLIP_MS
  return isLong ? 'summary' : undefined
}

const OF_TAKES = /\b(?:takes?|retakes|mistakes?|stumbles?|slips|repetitions?|false starts)\b/i

/** Pauses and bad takes go, or stay. */
function cutLinesOf(
  { subjects, text }: LaterReading,
  request: string,
  isMade: boolean,
): PlanLine[] {
  if (subjects.includes('slow')) return [['Keeping', 'pauses']]
  // "I still hear ums": they went with the pauses, as far as they go.
  if (!subjects.includes('tight') || (isMade && askedOf(request).isPauseless)) return []
  return [['Taking out', OF_TAKES.test(text) ? 'bad takes' : 'pauses']]
}

/** Whether moments are wanted that were not shown, or the same again. */
function momentLinesOf(request: string, isMade: boolean, isNew: boolean): PlanLine[] {
  if (isNew) return [['Moments', 'others']]
  return isMade && askedOf(request).isMore ? [['Moments', 'the same']] : []
}

type Meant = { said: LaterReading; marked: Marked; spoken: Spoken }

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

export function planChangeOf(
  reading: LaterReading,
  request: string,
  plan: PresentPlan,
  spokenBefore: number[],
): PlanChange {
  const { said, unclear, doubted } = clearlySaid(reading, plan.present)
  const { present, titles } = plan
  const marked = markedIn(said)
  const does = (act: Act): boolean => said.acts.includes(act)
  const isMade = present.state === 'made'
  // "More about the failures, less about the money" wants as many.
  const isMore = isMade && (furtherIn(marked) !== undefined || (does('more') && !does('change')))
  const isOthers = isMade && does('others')
  const isOfNewClips = isMore || isOthers
  const spoken = spokenIn(marked, titles, spokenBefore)
  const ofSome = changeOfSome({ said, marked, spoken }, request, plan, isOfNewClips)
  if (ofSome) return { ...ofSome, spoken, doubted: [...doubted, ...ofSome.doubted], unclear }

  const form = otherFormIn(said, plan)
  // "And a teaser too": a plan is of one kind.
  if (!isMade && form && does('more') && !does('change'))
    return { lines: [], count: present.count, spoken, doubted, unclear, beside: form }
  const formAfterwards = form ?? present.form ?? 'clips'
  const isOtherForm = form !== undefined
  const isSummary = formAfterwards !== 'clips'
  const length = lengthLinesOf(said, request, plan)
  const places = placeLinesOf(said.text, request, marked, isSummary)
  const planned = {
    request,
    count: present.count,
    isOfNewClips,
    form: formAfterwards,
    isOtherForm,
  }
  const topics = topicLinesOf(said, planned)
  const isShared = topics.length > 0 && !isSummary && !isOfNewClips && marked('count').length === 0
  const dropped = marked('wanted').length === 0 ? topics : []
  return {
    lines: [
      ...(form ? [['As', NAMES[form]] satisfies PlanLine] : []),
      ...topics,
      ...places.lines,
      ...length.lines,
      ...cutLinesOf(said, request, isMade),
      ...momentLinesOf(request, isMade, !form && isOfNewClips),
    ],
    form: form ?? (length.isSummary ? 'summary' : undefined),
    count:
      (isShared
        ? (sharedCountIn(withPlanLines(request, topics)) ??
          countWithout(request, dropped, present.count))
        : undefined) ??
      countAfterwards(marked, said.text, {
        present: present.count,
        isMore,
        isOthers,
        form: formAfterwards,
        isOtherForm,
        spoken,
        step: said.looks.count,
      }),
    spoken,
    doubted: [
      ...doubted,
      ...length.doubted,
      ...places.doubted,
      // "Don't tell who did it"
      ...marked('unwanted').filter((words) => !isTelling(words) && /\s/.test(words)),
      // "2 summaries": there is one at a time.
      ...(isSummary ? marked('count').filter((words) => (countNamed(words) ?? 1) > 1) : []),
    ],
    unclear,
  }
}
