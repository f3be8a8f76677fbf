import {
  askedOf,
  countNamed,
  type MarkedPassage,
  type PlanLine,
  topicPhraseOf,
  withPlanLines,
} from '../../requests/index.ts'

/** So many clips about one topic */
type Share = { count: number; phrase: string }

export const shareLineOf = (
  name: 'Clips about' | 'Some about',
  { count, phrase }: Share,
): PlanLine => [name, `${count} × ${topicPhraseOf(phrase)}`]

/** "2 about the roof, 3 about the cellar": a number belongs to the topic behind it, or else before it. */
export function sharesIn(passages: MarkedPassage[]): Share[] {
  const numbers = passages.filter(({ mark }) => mark === 'some')
  // "One about bread, one about cake"
  const counts = passages.filter(({ mark }) => mark === 'count')
  const all = numbers.length > 0 ? numbers : counts.length > 1 ? counts : []
  const taken = new Set<MarkedPassage>()
  return all.flatMap((number) => {
    const at = passages.indexOf(number)
    const topic = [passages[at + 1], passages[at - 1]].find(
      (each) => each?.mark === 'wanted' && !taken.has(each),
    )
    if (!topic) return []
    taken.add(topic)
    return { count: countNamed(number.text) ?? 1, phrase: topic.text }
  })
}

/** Where there are as many clips as topics, one goes with each topic that is dropped. */
export function countWithout(
  request: string,
  lines: PlanLine[],
  present?: number,
): number | undefined {
  const left = askedOf(withPlanLines(request, lines)).wanted.length
  const isOneEach = present !== undefined && askedOf(request).wanted.length === present
  return isOneEach && left > 0 && left < present ? left : undefined
}

/** How many clips a request wants, where it tells that of each topic. */
export function sharedCountIn(request: string): number | undefined {
  const { wanted, some } = askedOf(request)
  const counts = some ? [] : wanted.map(({ count }) => count)
  const isTold = counts.length > 0 && counts.every((count) => count !== undefined)
  return isTold ? counts.reduce<number>((sum, count) => sum + count!, 0) : undefined
}
