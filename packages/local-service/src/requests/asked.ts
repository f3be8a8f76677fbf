import { firstOrderOf } from './first-order.ts'
import { readOnce } from './kept.ts'
import { withPlanLine } from './plan-lines.ts'
import { isSameSaid, NOTHING_SAID, type Said, withOrder } from './said.ts'
import { topicsTogether } from './topic-phrases.ts'
import { withoutScript } from './words/message-text.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

/** What a request says of the clips that it wants, in one message or several. */
export type Asked = Omit<Said, 'form' | 'about' | 'without'> & {
  topic?: AskedTopic
  /** Everything that it names */
  wanted: WantedTopic[]
  /** One of them for each clip; there may be several clips about one. */
  shares?: WantedTopic[]
  /** One of these is in one of the clips or in a part of the summary; the rest is about the topic or anything. */
  some?: WantedTopic[]
  /** Nobody is to speak of it. */
  without?: AskedTopic
  /** Each thing in it */
  barred: AskedTopic[]
  /** One clip that is put together from all parts of the video. */
  isSummary: boolean
}

/** All lines of a request: the person's own words, and what its plan has changed since. */
const saidIn = readOnce((request) =>
  withoutScript(request)
    .split('\n')
    .reduce<Said>(
      (said, line) => withPlanLine(said, line) ?? withOrder(said, firstOrderOf(line)),
      NOTHING_SAID,
    ),
)

export const wantSame = (one: string, other: string): boolean =>
  isSameSaid(saidIn(one), saidIn(other))

/**
 * The topics that only some of so many clips show; where there are no more clips than such topics,
 * all show them. Whoever has named three stories and wants four clips gets one of anything beside them.
 */
function partsOf(about: WantedTopic[], clips: number): WantedTopic[] {
  const countOf = (topics: WantedTopic[]): number =>
    topics.reduce((sum, { count = 1 }) => sum + count, 0)
  const isOfEach = about.length > 1 && about.every(({ count }) => count !== undefined)
  if (isOfEach && clips < Infinity) return countOf(about) < clips ? about : []
  const parts = about.filter(({ isOfSome }) => isOfSome)
  return countOf(parts) < clips ? parts : []
}

/** What is asked of so many clips. */
export function askedOf(request: string, clips = Infinity): Asked {
  const { form, about, without, ...asked } = saidIn(request)
  const isSummary = form === 'summary'
  const some = isSummary ? about.filter(({ isOfSome }) => isOfSome) : partsOf(about, clips)
  const ofAll = about.filter((topic) => !some.includes(topic))
  return {
    ...asked,
    isSummary,
    wanted: about,
    topic: topicsTogether(ofAll),
    shares: ofAll.length > 1 ? ofAll : undefined,
    some: some.length > 0 ? some : undefined,
    without: topicsTogether(without),
    barred: without,
  }
}
