import {
  askedOf,
  firstOrderOf,
  type Form,
  type PlanLine,
  sharesOf,
  topicPhraseOf,
  type TopicShare,
  withPlanLines,
} from '../../../requests/index.ts'
import type { Marked } from '../marked.ts'

/** What somebody plans, and what a message is to do to it. */
export type Planned = {
  request: string
  /** How many clips there are so far. */
  count?: number
  /** How many were asked for: there may be fewer. */
  ordered: number
  isMade: boolean
  /** Further ones, beside those */
  isMore: boolean
  /** Of finished ones, other moments */
  isOfNewClips: boolean
  form: Form
}

export const shareLineOf = ({ count, phrase }: TopicShare): PlanLine => [
  'Clips about',
  `${count} × ${topicPhraseOf(phrase)}`,
]

export const sharesPlanned = ({ request, count = 1 }: Pick<Planned, 'request' | 'count'>) =>
  sharesOf(askedOf(request).wanted, count)

/** How many clips there are once a plan has changed in which each has its topic, and still has. */
export function sharedCountAfter(
  lines: PlanLine[],
  planned: Pick<Planned, 'request' | 'count'>,
): number | undefined {
  if (sharesPlanned(planned).some(({ topics }) => topics.length === 0)) return undefined
  const counts = askedOf(withPlanLines(planned.request, lines)).wanted.map(
    ({ count = NaN }) => count,
  )
  const sum = counts.reduce((all, count) => all + count, 0)
  return Number.isInteger(sum) && sum > 0 ? sum : undefined
}

/** "Make it 8", of 4 about bread and 2 about cake: each has more. */
export function grownLinesOf(
  clips: number | undefined,
  { request, count = 1 }: Planned,
): PlanLine[] {
  const { wanted } = askedOf(request)
  const counts = wanted.map((topic) => topic.count ?? NaN)
  const isFull = counts.reduce((all, each) => all + each, 0) === count
  if (!clips || clips <= count || !isFull || !counts.some((each) => each > 1)) return []
  const parts = wanted.map((topic, at) => ({ ...topic, count: counts[at]! / count }))
  return sharesOf(parts, clips).map((share, at) =>
    shareLineOf({ count: share.count, phrase: wanted[at]!.phrase }),
  )
}

/** "Only finances, roof, and bookings", where nobody has said how many: each has a clip of its own. */
function listedCountAfter(lines: PlanLine[], { request }: Planned): number | undefined {
  const isTold = request.split('\n').some((line) => firstOrderOf(line).count)
  const { wanted } = askedOf(withPlanLines(request, lines))
  const isList = wanted.length > 1 && wanted.every(({ count }) => count === undefined)
  return isList && !isTold ? wanted.length : undefined
}

/** How many clips there are to be, where the lines about topics tell it and nothing else does. */
export function countByTopics(
  marked: Marked,
  lines: PlanLine[],
  planned: Planned,
): number | undefined {
  const isCounted = planned.isMade || marked('count').length > 0
  return lines.length > 0 && planned.form === 'clips' && !isCounted
    ? (sharedCountAfter(lines, planned) ?? listedCountAfter(lines, planned))
    : undefined
}
