import type { Outcome } from '@kavrix/request-reader'

import type { Facts } from '../../facts.ts'
import type { Latest, Wish } from '../../wish.ts'
import type { Story } from '../there/stories-known.ts'
import { lastingAfter } from './changes-wanted.ts'

/** "Something shorter for number 3": how long the clip is to be that comes for one that goes */
export function lengthOfNext(
  { acts, said }: Latest,
  after: Outcome,
  stories: Story[],
  there: Wish,
  facts: Facts,
): string | undefined {
  const step = said.looks.length
  const going = stories.filter(
    ({ clips }, at) => clips.length > 0 && after.stories[at]!.shapes.length === 0,
  )
  const lengthsMs = going.flatMap(({ clips }) => clips.map(({ lengthMs }) => lengthMs))
  if (!step || lengthsMs.length === 0 || acts.some((act) => act !== 'others')) return undefined
  const extent = step === 'less' ? 'shorter' : 'longer'
  const lengthMs = step === 'less' ? Math.min(...lengthsMs) : Math.max(...lengthsMs)
  return lastingAfter(said, extent, lengthMs, there, facts, true)
}
