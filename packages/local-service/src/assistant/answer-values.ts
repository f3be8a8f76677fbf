import { USUAL_LENGTHS } from '../choosing/index.ts'
import type { Credits } from '../credits/credits.ts'
import type { Present } from '../requests/index.ts'
import { type Brief, levelOf } from '../runs/brief.ts'
import type { Estimator } from '../runs/estimates.ts'
import { lengthIn } from '../runs/spoken-length.ts'
import { advisedCount } from './advised-count.ts'
import type { StoredConversation } from './conversation-shelf.ts'

type Collaborators = { estimator: Estimator; credits: Pick<Credits, 'balanceOf' | 'spentBy'> }

export type Priced = {
  /** The plan that is there, or one for what somebody asks the price of. */
  brief: Brief
  present: Present
  /** Of each result */
  lengthMs: number
  filmMs: number | null
}

const minutesTold = (minutes: number): string =>
  Math.round(minutes) <= 1 ? 'a minute' : `${Math.round(minutes)} minutes`

const creditsTold = (credits: number): string => (credits > 0 ? `${credits} credits` : 'nothing')

/** What answers are made of, as it is now. Each is worked out only where a text names it. */
export function answerValuesOf(
  { userId, messages }: StoredConversation,
  { brief, present, lengthMs, filmMs }: Priced,
  { estimator, credits }: Collaborators,
) {
  const way = levelOf(brief)
  const estimate = () => estimator.estimate(userId, brief)[way]
  const ofOne = () => estimator.estimate(userId, { ...brief, outputs: 1, clips: undefined })
  const parts = messages.flatMap((message) => message.parts)
  const runs = parts.flatMap((part) => (part.type === 'run' ? part.runId : []))
  const advised = advisedCount(filmMs)
  return {
    hasRuns: runs.length > 0,
    count: present.count ?? 1,
    asked: brief.outputs,
    length: lengthIn(lengthMs || USUAL_LENGTHS.clip.bestMs),
    film: filmMs === null ? 'this piece' : minutesTold(filmMs / 60_000),
    advised: advised === present.count ? 'as many' : advised,
    get price() {
      return creditsTold(estimate().creditsExpected)
    },
    get time() {
      const { minutesMin, minutesMax } = estimate()
      return minutesTold((minutesMin + minutesMax) / 2)
    },
    get each() {
      return ofOne()[way].creditsExpected
    },
    get fast() {
      return ofOne().basic.creditsExpected
    },
    get professional() {
      return ofOne().advanced.creditsExpected
    },
    get left() {
      return credits.balanceOf(userId)
    },
    get spent() {
      const [here, all] = [credits.spentBy(userId, runs), credits.spentBy(userId)]
      const isOfOthers = here > 0 && here < all
      return isOfOthers ? `${here} credits in this chat and ${all} in all` : creditsTold(all)
    },
    get total() {
      return creditsTold(credits.spentBy(userId, runs) + estimate().creditsExpected)
    },
  }
}
