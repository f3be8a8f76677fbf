import type { Form } from './form.ts'
import type { Reading } from './reading.ts'
import type { Said } from './said.ts'

/** What a first message orders. */
export type Order = Said & {
  said: Reading
  /** What else is wanted, of another kind. */
  beside?: Form
  /** How many clips */
  count?: number
  /** What counts in it, though nobody can tell what it means. */
  doubted: string[]
  /** Words that may mean something else, and would then order something else. */
  inDoubt?: string
}
