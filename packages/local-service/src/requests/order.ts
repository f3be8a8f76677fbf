import type { Form } from './form.ts'
import type { Place } from './marked/film-parts.ts'
import type { Reading } from './reading.ts'
import type { AskedLength } from './words/asked-length.ts'
import type { AskedTopic, WantedTopic } from './words/topics.ts'

/** What a first message orders. */
export type Order = {
  said: Reading
  /** What the video is to become; nothing where nobody can tell. */
  form?: Form
  /** What else is wanted, of another kind. */
  beside?: Form
  /** How many clips */
  count?: number
  about: WantedTopic[]
  without: AskedTopic[]
  /** Nobody can tell whether these are to be in it or to stay out. */
  unclear: AskedTopic[]
  /** What counts in it, though nobody can tell what it means. */
  doubted: string[]
  length?: AskedLength
  /** Parts of the video that are to be shown, or to be left out. */
  places: Place[]
  /** Other moments than those that were delivered. */
  isMore: boolean
  isPauseless: boolean
  isRetakeless: boolean
  /** What nobody here can judge: "funny" */
  tastes: string[]
  /** Words that may mean something else, and would then order something else. */
  inDoubt?: string
}
