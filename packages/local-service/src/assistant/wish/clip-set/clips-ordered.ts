import type { ClipSet } from '@kavrix/service-records'

import type { Reading } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { orderSaid } from '../sequence/order-said.ts'

/** "The job first, then the cat": what is named goes to where a message wants it, and all others stay in their order. */
export const inOrderOf = (said: Reading, set: ClipSet, facts: Facts): ClipSet | undefined =>
  orderSaid(said, withNames(facts.resultsOf(set), facts))?.map((at) => set[at]!)
