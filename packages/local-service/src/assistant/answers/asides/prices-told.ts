import type { Credits } from '../../../credits/credits.ts'
import { type Brief, levelOf } from '../../../runs/brief.ts'
import type { Estimator } from '../../../runs/price/estimates.ts'
import { filled, REPLIES } from '../../replies.ts'

type Collaborators = { estimator: Estimator; credits: Pick<Credits, 'balanceOf' | 'spentBy'> }

export const minutesTold = (minutes: number): string =>
  Math.round(minutes) <= 1 ? 'a minute' : `${Math.round(minutes)} minutes`

const creditsTold = (credits: number): string => (credits > 0 ? `${credits} credits` : 'nothing')

/** What a plan costs, what the runs of a conversation have cost, and how long it takes */
export function pricesTold(
  userId: string,
  brief: Brief,
  runs: string[],
  { estimator, credits }: Collaborators,
) {
  const way = levelOf(brief)
  const estimate = () => estimator.estimate(userId, brief)[way]
  const ofOne = () => estimator.estimate(userId, { ...brief, outputs: 1, clips: undefined })
  const costOf = (each: typeof way = way) => ofOne()[each].creditsExpected
  const price = () => estimate().creditsExpected
  const here = () => credits.spentBy(userId, runs)
  const all = () => credits.spentBy(userId)
  return {
    time: () => minutesTold((estimate().minutesMin + estimate().minutesMax) / 2),
    price: () => creditsTold(price()),
    eachOfThem: () =>
      brief.outputs > 1 && price() === costOf() * brief.outputs
        ? filled(REPLIES.eachOfThem, { each: costOf() })
        : '',
    each: () => costOf(),
    fast: () => costOf('basic'),
    professional: () => costOf('advanced'),
    left: () => credits.balanceOf(userId),
    here: () => creditsTold(here()),
    spent: () =>
      here() > 0 && here() < all()
        ? `${here()} credits in this chat and ${all()} in all`
        : creditsTold(all()),
    total: () => creditsTold(here() + price()),
  }
}
