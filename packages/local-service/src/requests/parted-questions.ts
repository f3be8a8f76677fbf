import type { Act } from '@kavrix/request-reader'

import type { Reading } from './reading.ts'

const ASKING = new Set<Act>(['price', 'place', 'state', 'ask'])
const isAsking = ({ acts }: Pick<Reading, 'acts'>): boolean => acts.some((act) => ASKING.has(act))

const OPENING =
  'how|what|when|where|why|who|which|whose|can|could|do|does|did|is|are|was|will|would|should|may|must'
/** "What does it cost, and does it start at once?", but not "do you post them or do I have to?" */
const BETWEEN = new RegExp(
  String.raw`(?<=[.!?;\u23ce])\s+|,? (?:and|but|plus|also) (?=(?:(?:and|also|then) )?(?:${OPENING})(?:['’]?s)?\b)`,
  'iu',
)
/** "A hook? What's that?" asks one thing. */
const isLong = (part: string): boolean => part.trim().split(/\s+/).length > 2

/** Each question of a message that asks several, or orders something too, read by itself. */
export function partedQuestionsIn(
  { text, ...reading }: Reading,
  read: (part: string) => Reading,
): Reading[] | undefined {
  if (!isAsking(reading)) return undefined
  const parts = text.split(BETWEEN).filter((part) => /\p{L}/u.test(part))
  const questions = parts.filter(isLong).map(read).filter(isAsking)
  // Beside an order, a single question stands by itself, too.
  const isOnlyAsked = reading.acts.every((act) => ASKING.has(act))
  return questions.length > (isOnlyAsked ? 1 : 0) ? questions : undefined
}
