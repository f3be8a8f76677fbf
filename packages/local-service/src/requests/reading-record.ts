import type { Act, Subject } from '@kavrix/request-reader'

import type { Place } from './marked/film-parts.ts'
import type { Understood } from './networks/understood-request.ts'

/** What a first message says. */
export type Reading = Understood & {
  acts: Act[]
  subjects: Subject[]
  text: string
  /** Parts of the video that are to be shown, or to be left out. */
  places: Place[]
}
