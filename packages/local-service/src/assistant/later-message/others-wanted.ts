import type { Reading } from '../../requests/index.ts'

/** "Something else", "pick different ones", "what else have you got?" */
const OTHERS =
  /\b(?:(?:something|anything|what) (?:else|different|new)|(?:different|other|new|fresh|alternative) (?:ones?|clips?|moments?|parts?|bits?|scenes?|stories|versions?|options|ideas)|alternatives|others?(?=\s*(?:$|[.,!?]|please\b|instead\b|from\b)))/i
/** "Try again" wants others too, unless it says what is to be different. */
const AGAIN =
  /\b(?:(?:try|do (?:it|them|that)|go|have another (?:go|try)|start)(?: it| this| that)? (?:again|over)|have another (?:go|try)|redo (?:it|them|these|this))\b/i

/** Whether somebody is tired of the moments that they were shown, however they say it. */
export function wantsOthers(line: string, { length, looks, about, places }: Reading): boolean {
  if (OTHERS.test(line)) return true
  const isSpecified = [length, looks.aspect, looks.length, looks.count].some(Boolean)
  return AGAIN.test(line) && !isSpecified && about.length === 0 && places.length === 0
}
