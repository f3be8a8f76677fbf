import {
  askedOf,
  type Form,
  type Marked,
  type PlanLine,
  type Share,
  topicPhraseOf,
  withPlanLines,
} from '../../requests/index.ts'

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

export const shareLineOf = (
  name: 'Clips about' | 'Some about',
  { count, phrase }: Share,
): PlanLine => [name, `${count} × ${topicPhraseOf(phrase)}`]

/** How many clips a request wants, where it tells that of each topic. */
function sharedCountIn(request: string): number | undefined {
  const { wanted, some } = askedOf(request)
  const counts = some ? [] : wanted.map(({ count }) => count)
  const isTold = counts.length > 0 && counts.every((count) => count !== undefined)
  return isTold ? counts.reduce<number>((sum, count) => sum + count!, 0) : undefined
}

/** How many clips there are to be, where the lines about topics tell it and nothing else does. */
export function countByTopics(
  marked: Marked,
  lines: PlanLine[],
  { request, isOfNewClips, form }: Planned,
): number | undefined {
  const isCounted = isOfNewClips || marked('count').length > 0
  if (lines.length === 0 || form !== 'clips' || isCounted) return undefined
  return sharedCountIn(withPlanLines(request, lines))
}
