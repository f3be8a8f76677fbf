import {
  askedOf,
  clipsOrdered,
  likeOf,
  type PlanLine,
  type Reading,
  topicPhraseOf,
} from '../../../requests/index.ts'
import { isTelling, markedIn } from '../marked.ts'
import { type Planned, shareLineOf } from './topic-shares.ts'

/** Whatever a plan was about, it no longer is. */
export const ALL_TOPICS: PlanLine = ['About', 'anything']
/** What was to stay out before says nothing of what is named now. */
export const ONLY_NAMED: PlanLine = ['Only', 'what is named']

/** What all clips of a plan are about, where a message names each of them: nothing holds on from before. */
export function wholeListOf(
  said: Reading,
  { request, form, isMade }: Planned,
): { lines: PlanLine[]; count?: number } | undefined {
  if (isMade || form !== 'clips') return undefined
  const { about, count, isAll } = clipsOrdered(said)
  if (!isAll || about.length === 0) return undefined
  const only = about.some(({ phrase }) => likeOf(phrase)) ? [] : [ONLY_NAMED]
  const without = markedIn(said)('unwanted')
    .filter(isTelling)
    .map((phrase): PlanLine => ['Without', topicPhraseOf(phrase)])
  const places = askedOf(request).places.map(({ phrase }): PlanLine => ['Ending', phrase])
  const topics = about.map(({ phrase, count: own = 1 }) => shareLineOf({ phrase, count: own }))
  return { lines: [ALL_TOPICS, ...places, ...only, ...without, ...topics], count }
}
