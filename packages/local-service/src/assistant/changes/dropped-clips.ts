import type { Reading } from '../../requests/index.ts'
import type { Spoken } from '../wish.ts'

/** "Not the one with the dog" wants as many, "drop the one with the dog" one less. */
const GOING =
  /\b(?:drop|scrap|delete|remove|lose|bin|ditch|get rid|can go|has to go|must go|take out|take away)\b/i

/** "Drop the second one, and no politics": how many clips of a plan go. */
export const droppedIn = ({ text }: Reading, { count }: Spoken): number =>
  GOING.test(text) ? count : 0
