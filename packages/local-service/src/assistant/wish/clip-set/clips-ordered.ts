import type { ClipSet } from '@kavrix/service-records'

import type { Reading } from '../../../requests/index.ts'
import type { Facts } from '../facts.ts'
import { withNames } from '../named-clips/clip-names.ts'
import { orderTold } from '../sequence/order-told.ts'

/** "The job first, then the cat": what is named goes to where a message wants it, and all others stay in their order. */
export const inOrderOf = (said: Reading, set: ClipSet, facts: Facts): ClipSet | undefined =>
  orderTold(said.text, {
    names: withNames(facts.resultsOf(set), facts),
    usual: [...set.keys()],
    isSet: true,
  })?.map((at) => set[at]!)
