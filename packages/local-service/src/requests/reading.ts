import { grammarReadingOf, wordsOfItsOwn } from './grammar-reading.ts'
import { messageLineOf } from './message-text.ts'
import { topicNamed } from './topic-passages.ts'
import { isAskingHowMany } from './understood-order.ts'
import { type Reading, understood } from './understood-request.ts'

export type { Reading }

/** Nothing that the assistant would have to ask or say */
const NOTHING_OPEN = {
  unclear: [],
  tastes: [],
  captionLooks: [],
  vagueLengths: [],
  isOfSeveralLengths: false,
  leftAside: [],
  isTooLong: false,
}

/** The answer to the question whether something is to be seen; nobody has to guess at it. */
const SETTLED = /^(with|without) “([^”]+)”$/i

function settledBy(message: string): Reading | undefined {
  const [, word, phrase] = SETTLED.exec(message) ?? []
  if (!word || !phrase) return undefined
  const topics = [topicNamed(phrase)]
  const isWanted = word.toLowerCase() === 'with'
  return {
    ...grammarReadingOf('', false),
    about: isWanted ? topics : [],
    without: isWanted ? [] : topics,
    ...NOTHING_OPEN,
  }
}

function read(message: string, isLater: boolean): Reading {
  const settled = settledBy(message)
  if (settled) return settled
  const said = wordsOfItsOwn(messageLineOf(message))
  const reading = grammarReadingOf(said, isLater)
  if (reading.isForeign) return { ...reading, ...NOTHING_OPEN }
  const whole = understood(said, reading, isLater)
  return isAskingHowMany(message)
    ? { ...whole, ...NOTHING_OPEN, form: undefined, count: undefined, isQuestion: true }
    : whole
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
