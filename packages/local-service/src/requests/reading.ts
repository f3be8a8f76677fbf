import { grammarReadingOf, wordsOfItsOwn } from './grammar/grammar-reading.ts'
import { isAskingHowMany } from './networks/understood-order.ts'
import { type Reading, understood } from './networks/understood-request.ts'
import { NOTHING_OPEN, ownReplyIn } from './own-replies.ts'
import { placesIn } from './places.ts'
import { messageLineOf } from './words/message-text.ts'

export type { Reading }

/**
 * 1. The assistant's own replies and lines are known, and nobody reads them.
 * 2. Places in the video are taken out of the message: to any other reader they would be numbers.
 * 3. The rest is read twice: in `grammar`, by its clauses, and in `networks`, which learnt from
 *    examples. Both know the vocabulary in `words`.
 *
 * A later message has been completed from the plan by then: see `assistant/later-message/in-full.ts`.
 */
function read(message: string, isLater: boolean): Reading {
  const known = ownReplyIn(message)
  if (known) return known
  const { places, rest } = placesIn(wordsOfItsOwn(messageLineOf(message)))
  const grammar = grammarReadingOf(rest, isLater)
  if (grammar.isForeign) return { ...grammar, places, ...NOTHING_OPEN }
  const whole = { ...understood(rest, grammar, isLater), places }
  if (isAskingHowMany(message)) {
    return { ...whole, ...NOTHING_OPEN, form: undefined, count: undefined, isQuestion: true }
  }
  return places.length > 0 && !isLater ? withFormOfPlaces(whole) : whole
}

/** Who names a part of the video wants that part, or else all of it without that part. */
function withFormOfPlaces(reading: Reading): Reading {
  if (reading.form ?? reading.impliedForm) return reading
  const wanted = reading.places.filter(({ isOut }) => !isOut)
  return wanted.length > 0
    ? { ...reading, form: 'clips', count: reading.count ?? wanted.length, isQuestion: false }
    : { ...reading, impliedForm: 'edit', isQuestion: false }
}

/** A conversation is read again with every message. */
const MOST_KEPT = 500
const kept = new Map<string, Reading>()

/** Nobody needs more letters to say what they want. */
const MOST_LETTERS = 8_000

export function readingOf(whole: string, isLater = false): Reading {
  const message = whole.slice(0, MOST_LETTERS).replace(/ {2,}/g, ' ')
  const key = `${isLater ? 'later' : 'first'}: ${message}`
  const reading = kept.get(key) ?? read(message, isLater)
  kept.delete(key)
  kept.set(key, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
