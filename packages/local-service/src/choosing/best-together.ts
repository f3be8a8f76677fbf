/** By so much more than the next best one an option becomes dearer: with less, nothing but the time changes. */
const STEP = 0.01
/** Whoever gets nothing loses more than anything is worth. */
const NOTHING = -1_000

/**
 * Which of the same options each of several gets, so that all of them together have the most: no two get the same
 * one, and nobody gets any where there are too few. `worths` tells of each what every option is worth to it.
 */
export function bestTogether(worths: number[][]): (number | undefined)[] {
  const count = worths[0]?.length ?? 0
  const nothings = worths.map(() => NOTHING)
  const prices = Array.from({ length: count + nothings.length + 1 }, () => 0)
  const owners = new Map<number, number>()
  const open = [...worths.keys()]
  // Each takes what it gains most by, and whoever loses that bids again.
  for (let bidder = open.shift(); bidder !== undefined; bidder = open.shift()) {
    const gains = [...worths[bidder]!, ...nothings, NOTHING].map((worth, at) => worth - prices[at]!)
    const best = gains.indexOf(Math.max(...gains))
    const next = Math.max(...gains.toSpliced(best, 1))
    prices[best]! += gains[best]! - next + STEP
    const former = owners.get(best)
    if (former !== undefined) open.push(former)
    owners.set(best, bidder)
  }
  const own = new Map([...owners].map(([option, bidder]) => [bidder, option]))
  return worths.map((_, bidder) => (own.get(bidder)! < count ? own.get(bidder) : undefined))
}
