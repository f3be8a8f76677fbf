import type { Act } from '@kavrix/request-reader'

import type { Reading } from './reading.ts'

type Acts = Pick<Reading, 'acts'>

const ASKING = new Set<Act>(['price', 'place', 'state', 'ask'])
export const questionsIn = ({ acts }: Acts): Act[] => acts.filter((act) => ASKING.has(act))
export const isOnlyAsking = ({ acts }: Acts): boolean => acts.every((act) => ASKING.has(act))
const isAsking = (said: Acts): boolean => questionsIn(said).length > 0

const OPENING =
  'how|what|when|where|why|who|which|whose|can|could|do|does|did|is|are|was|will|would|should|may|must'
/** "What does it cost, and does it start at once?", but not "do you post them or do I have to?" */
const BETWEEN = new RegExp(
  String.raw`(?<=[.!?;\u23ce])\s+|,? (?:and|but|plus|also) (?=(?:(?:and|also|then) )?(?:${OPENING})(?:['’]?s)?\b)`,
  'iu',
)
/** "A hook? What's that?" asks one thing. */
const isLong = (part: string): boolean => part.trim().split(/\s+/).length > 2

/**
 * "How many is that? Not more than four": an order that seems to want nothing in particular is read without
 * the question before it.
 */
export function withOrderBehind(reading: Reading, read: (part: string) => Reading): Reading {
  const { text, acts, passages } = reading
  const start = text.search(/(?<=\?)\s+[^?]*$/)
  if (start < 0 || passages.length > 0 || !acts.includes('change')) return reading
  const order = read(text.slice(start))
  if (order.passages.length === 0 || !order.acts.includes('change')) return reading
  const behind = order.passages.map((each) => ({ ...each, start: each.start + start }))
  const asking = isAsking(reading) ? acts : [...acts, 'ask' as const]
  return { ...reading, acts: asking, passages: behind, struck: order.struck, looks: order.looks }
}

/** "Lovely. Is there anything else about the boat?": what orders nothing sentence by sentence orders nothing. */
export function asOnlyAsked(reading: Reading, read: (part: string) => Reading): Reading {
  const parts = reading.text.split(/(?<=[.!?])\s+/u).filter((part) => /\p{L}/u.test(part))
  if (parts.length < 2 || !reading.text.includes('?') || isOnlyAsking(reading)) return reading
  const said = parts.map(read)
  const isOrdering = ({ acts }: Reading): boolean =>
    acts.some((act) => act !== 'chat' && !ASKING.has(act))
  if (said.some(isOrdering) || !said.some(isAsking)) return reading
  return { ...reading, acts: ['ask'], passages: [], struck: [], inDoubt: undefined }
}

/** Each question of a message that asks several, or orders something too, read by itself. */
export function partedQuestionsIn(
  { text, ...reading }: Reading,
  read: (part: string) => Reading,
): Reading[] | undefined {
  const parts = text.split(BETWEEN).filter((part) => /\p{L}/u.test(part))
  // "Four are enough. They'll be wide, right?": beside an order, a question may be missed.
  const isMissed = !isAsking(reading)
  if (isMissed && (parts.length < 2 || !text.includes('?'))) return undefined
  const asked = parts
    .filter((part) => isLong(part) && (!isMissed || /\?\W*$/.test(part)))
    .map(read)
    .filter((each) => isAsking(each) && (!isMissed || isOnlyAsking(each)))
  // "I teach this every month" asks nothing.
  const questions = asked.filter(({ acts }) => !acts.includes('chat'))
  if (parts.length < 2 || asked.length === 0) return undefined
  const [question, ...others] = questions
  // A single question is read with all that is told beside it.
  return question && others.length === 0 && isOnlyAsking(reading)
    ? [{ ...reading, text: question.text }]
    : questions
}
