import type { ForeseenResult } from '@kavrix/service-records'

import { tellingStemsIn } from '../../english/words.ts'

/**
 * For each clip that a card lists, what it surely was asked for: all words of that are said there, and nothing else on
 * the card says them as often. A wrong name is worse than none.
 */
export function sureWishesOf(listed: Pick<ForeseenResult, 'wishes'>[], said: string[]): string[][] {
  const stems = said.map(tellingStemsIn)
  return listed.map(({ wishes = [] }, own) =>
    wishes.filter((wish) => {
      const wanted = new Set(tellingStemsIn(wish))
      const countIn = (at: number): number => stems[at]!.filter((stem) => wanted.has(stem)).length
      const isSaid = wanted.size > 0 && wanted.isSubsetOf(new Set(stems[own]))
      const isRival = (each: Pick<ForeseenResult, 'wishes'>, at: number): boolean =>
        !each.wishes?.includes(wish) && countIn(at) >= countIn(own)
      return isSaid && !listed.some(isRival)
    }),
  )
}
