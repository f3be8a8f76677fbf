import { firstOrderOf } from './first-order.ts'
import { readOnce } from './kept.ts'
import { takenOutIn, withPlanLine } from './plan-lines.ts'
import { isSameSaid, NOTHING_SAID, type Said, withOrder } from './said.ts'
import { storiesOfFilms, withoutWantedFilms } from './stories-of-films.ts'
import { topicsTogether } from './topic-phrases.ts'
import { withoutScript } from './words/message-text.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

/** What a request says of the clips that it wants, in one message or several. */
export type Asked = Omit<Said, 'form' | 'about' | 'without'> & {
  /** Everything that it names, each with the number of clips that are about it, where that is told */
  wanted: WantedTopic[]
  /** All of that together, whatever it is like */
  topic?: AskedTopic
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

export const askedOf = readOnce((request): Asked => {
  const { form, ...asked } = saidIn(request)
  const about = storiesOfFilms(asked.about)
  const without = withoutWantedFilms(asked.without, about)
  return {
    ...asked,
    isSummary: form === 'summary',
    wanted: about,
    topic: topicsTogether(about.filter(({ like }) => !like)),
    without: topicsTogether(without),
    barred: without,
  }
})

/** What was last taken out of a plan, or was to stay out of it from the start, unless it is wanted again */
export function takenOutOf(request: string): string | undefined {
  const { wanted, barred } = askedOf(request)
  const out = [...barred.map(({ phrase }) => phrase), ...takenOutIn(request)]
  return out.findLast((phrase) => !wanted.some((topic) => topic.phrase === phrase))
}

/** Whether somebody has said how many clips they want, and not only what they are to show. */
export const isCountTold = (request: string): boolean =>
  withoutScript(request)
    .split('\n')
    .some((line) =>
      firstOrderOf(line).said.passages.some(({ mark }) => /^(?:count|further|some)$/.test(mark)),
    )
