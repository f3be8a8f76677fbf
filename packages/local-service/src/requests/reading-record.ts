import type { Act, MarkedPassage } from '@kavrix/request-reader'

import type { Place } from './marked/film-parts.ts'
import type { Understood } from './networks/understood-request.ts'

/** What one message says. */
export type Reading = Understood & {
  /** What it does to what there is. */
  acts: Act[]
  /** Words that count for a plan, with what they count for, and where they stand in the text. */
  passages: MarkedPassage[]
  text: string
  /** Parts of the video that are to be shown, or to be left out. */
  places: Place[]
  /** The same plan is wanted once more, whether it was carried out or not. */
  isAgain?: boolean
  /** "Never mind" */
  isEnd?: boolean
}
