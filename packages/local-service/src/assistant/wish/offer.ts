import type { Outcome } from '@kavrix/request-reader'

/** A button with what it says for the person */
export type Offer = {
  label: string
  detail?: string
  reply: string
  /** What becomes of the clips where the last message was meant so */
  way?: Outcome
}
