import type { Outcome } from '@kavrix/request-reader'
import type { ClipSet } from '@kavrix/service-records'

import type { GivenTitle } from './clip-titles/titled.ts'

/** A button with what it says for the person */
export type Offer = {
  label: string
  detail?: string
  reply: string
  /** What becomes of the clips where the last message was meant so */
  way?: Outcome
  /** The clips that there are then */
  set?: ClipSet
  /** What clips are called then */
  titles?: GivenTitle[]
  /** It leads to the plan before the open one, to one that was taken back, or to an empty one to choose from. */
  step?: 'back' | 'forward' | 'choose'
}

/** What else a message may mean, as a button says it */
export type OtherWay = { label: string; outcome: Outcome }

/** Whether a button carries what it leads to: its words are not read. */
export const isSettled = ({ way, set, titles }: Partial<Offer>): boolean =>
  (way ?? set ?? titles) !== undefined
