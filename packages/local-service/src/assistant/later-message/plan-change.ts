import {
  type Act,
  askedOf,
  type AskedTopic,
  type Form,
  isLength,
  lengthNamed,
  LONGEST_CLIP_MS,
  type PlanLine,
  type Present,
  type Reading,
  resultsNamed,
} from '../../requests/index.ts'
import { MAX_OUTPUTS } from '../wish.ts'
import { clearlySaid } from './clearly-said.ts'
import { countAfterwards, furtherIn } from './clip-count.ts'
import { lengthLinesOf } from './length-lines.ts'
import { type Marked, markedIn } from './marked.ts'
import { placeLinesOf } from './place-lines.ts'
import type { PresentPlan } from './present.ts'
import { topicLinesOf } from './topic-lines.ts'

/** What a message changes of a plan: what it marks, and nothing else. */
export type PlanChange = {
  lines: PlanLine[]
  form?: Form
  count?: number
  /** The places of finished clips that it speaks of, where it doesn't speak of all. */
  results: number[]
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

const CUTS: [keyof Pick<Reading, 'isPauseless' | 'isRetakeless'>, string][] = [
  ['isPauseless', 'pauses'],
  ['isRetakeless', 'bad takes'],
]

/** Which of those that there are a message speaks of, and which it keeps. */
function resultsIn(marked: Marked, titles: string[]) {
  const kept = marked('kept').flatMap((words) => resultsNamed(words, titles))
  const results = marked('results').flatMap((words) => resultsNamed(words, titles, kept))
  const isNamed = marked('results').length > 0
  // "Keep the first, make the others longer"
  const isOfOthers = isNamed && kept.length > 0 && results.every((at) => kept.includes(at))
  const spoken = isOfOthers ? titles.flatMap((_, at) => (kept.includes(at) ? [] : at)) : results
  return { kept, results: spoken, named: spoken.length || marked('results').length }
}

const ANY_PLACE = Array.from({ length: MAX_OUTPUTS }, () => '')

/** "Clip 9" of five */
const isNowhere = (words: string, titles: string[]): boolean =>
  resultsNamed(words, titles).length === 0 && resultsNamed(words, ANY_PLACE).length > 0

/** Whether moments are wanted that were not shown, or the same again. */
function momentLinesOf(request: string, isMade: boolean, isNew: boolean): PlanLine[] {
  if (isNew) return [['Moments', 'others']]
  return isMade && askedOf(request).isMore ? [['Moments', 'the same']] : []
}

/** "One summary of the whole thing" is about everything. */
const ALL_OF_IT = /\b(?:whole|entire|all of it)\b/i
const CLIPS = /\b(?:clips|shorts|reels|bits|moments|parts|stories|pieces)\b/i

/** Another form than there is: "a teaser instead", "3 clips" of a summary */
function otherFormIn(said: Reading, marked: Marked, present: Present): Form | undefined {
  const isOfClips = marked('count').length > 0 && (said.form === 'clips' || CLIPS.test(said.text))
  const named = FORMS.find((form) => said.acts.includes(form) && form !== present.form)
  return named ?? (isOfClips && present.form !== 'clips' ? 'clips' : undefined)
}

/** "One thing of 4 minutes" is no clip. */
function isLong(said: Reading, { present, lengthMs }: PresentPlan): boolean {
  const length = lengthNamed(said.passages.filter(isLength), lengthMs)
  return present.form === 'clips' && (length?.leastMs ?? 0) >= LONGEST_CLIP_MS
}

export function planChangeOf(reading: Reading, request: string, plan: PresentPlan): PlanChange {
  const { said, unclear, doubted } = clearlySaid(reading, plan.present)
  const { present, titles } = plan
  const marked = markedIn(said)
  const does = (act: Act): boolean => said.acts.includes(act)
  const isMade = present.state === 'made'
  // "More about the failures, less about the money" wants as many.
  const isMore = isMade && (furtherIn(marked) !== undefined || (does('more') && !does('change')))
  const isOthers = isMade && does('others')
  const form = otherFormIn(said, marked, present) ?? (isLong(said, plan) ? 'summary' : undefined)
  const { kept, results, named } = resultsIn(marked, titles)
  const length = lengthLinesOf(said, request, plan)
  const places = placeLinesOf(said.text, request, marked)
  const nowhere = isMade ? marked('results').filter((words) => isNowhere(words, titles)) : []
  if (nowhere.length > 0 && results.length === 0)
    return { lines: [], count: present.count, results: [], doubted: nowhere, unclear: [] }
  // "3 clips of the best moments instead"
  const isOfAll = form === 'summary' && ALL_OF_IT.test(said.text)
  const isOpen = said.isOpen || isOfAll || (said.isBest && said.form !== undefined)
  return {
    lines: [
      ...(form ? [['As', NAMES[form]] satisfies PlanLine] : []),
      ...(isOpen ? [['About', 'anything'] satisfies PlanLine] : []),
      ...topicLinesOf(said.text, request, marked, isMore, (form ?? present.form) === 'summary'),
      ...places.lines,
      ...length.lines,
      ...CUTS.flatMap(([isCut, name]): PlanLine[] => (said[isCut] ? [['Taking out', name]] : [])),
      ...momentLinesOf(request, isMade, isMore || isOthers),
    ],
    form: form ?? (length.isSummary ? 'summary' : undefined),
    count: countAfterwards(marked, said.text, present.count, {
      isMore,
      // "The same for the harbour" wants as many.
      isOthers: isOthers || (isMore && /\bsame\b/i.test(said.text)),
      form: form ?? present.form ?? 'clips',
      isOtherForm: form !== undefined,
      named,
      kept: kept.length,
      step: said.looks.count,
    }),
    results: named < titles.length ? (results.length > 0 ? results : kept) : [],
    doubted: [
      ...doubted,
      ...length.doubted,
      ...places.doubted,
      // "Without the one where the dog barks"
      ...(isMade && !isMore && !isOthers && results.length === 0 ? marked('results') : []),
    ],
    unclear,
  }
}
