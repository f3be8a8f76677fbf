import {
  type Act,
  type MarkedPassage,
  messageReadingOf,
  type Present,
} from '@kavrix/request-reader'

import { grammarReadingOf, wordsOfItsOwn } from './grammar/grammar-reading.ts'
import { isLength, lengthNamed } from './marked/lengths.ts'
import { withoutPlaces } from './marked/marked-places.ts'
import { plainMarksIn } from './marked/plain-marks.ts'
import { isAskingHowMany } from './networks/understood-order.ts'
import { understood, type Understood } from './networks/understood-request.ts'
import { NOTHING_OPEN, ownReplyIn } from './own-replies.ts'
import type { Reading } from './reading-record.ts'
import { type AskedLength, LONGEST_CLIP_MS } from './words/asked-length.ts'
import { messageLineOf, withoutScript } from './words/message-text.ts'
import { inEnglish } from './words/own-sentences.ts'

/** "Some clips out of these two, please" counts videos, and no clips. */
const SOURCES =
  /\b(?:out of|from|of) (?:these|those|both|the) (?:two|three|four|[2-9])(?: (?:videos|films|recordings))?(?=\s*(?:$|[,.!?]|please))/gi
const LIKELY = 0.5
/** Of a number without a unit */
const USUAL_MS = { clips: 30_000, teaser: 10_000, summary: 120_000, edit: 600_000 }

/** What they tell or ask about the work changes no plan: nobody has to look for wishes in it. */
const IDLE = new Set<Act>(['chat', 'price', 'place', 'state'])

const FIRST: Present = { state: 'none' }

/**
 * 1. The assistant's own replies are known, and nobody reads them.
 * 2. Networks that know what there is tell what the message does, and mark what counts in it.
 * 3. Places in the video are taken out of it: to any other reader they would be numbers.
 * 4. The rest is read twice: in `grammar`, by its clauses, and in `networks`, which learnt from
 *    first messages. Both know the vocabulary in `words`.
 */
function read(message: string, present: Present): Reading {
  const known = ownReplyIn(message)
  if (known) return known
  const text = withoutScript(inEnglish(message)).replaceAll(/https?:\/\/\S+/g, ' ')
  const { acts = [], passages: marks = [] } = messageReadingOf(text, present) ?? {}
  const passages = plainMarksIn(marks, text)
  const { places, rest } = withoutPlaces(
    wordsOfItsOwn(messageLineOf(message)).replace(SOURCES, 'from them'),
    passages,
  )
  const marked = { acts, passages, places, text }
  if (present.state !== 'none' && acts.length > 0 && acts.every((act) => IDLE.has(act)))
    return { ...grammarReadingOf(''), ...NOTHING_OPEN, ...marked }
  const grammar = grammarReadingOf(rest)
  if (grammar.isForeign) return { ...grammar, ...NOTHING_OPEN, ...marked }
  // What a later message wants is marked already: only its look is left to be found.
  const told = understood(rest, grammar, present.state === 'none' ? undefined : 1)
  const whole = { ...told, ...marked, length: lengthIn(told, passages) }
  if (isAskingHowMany(message)) {
    return { ...whole, ...NOTHING_OPEN, form: undefined, count: undefined, isQuestion: true }
  }
  return places.length > 0 ? withFormOfPlaces(whole) : whole
}

/** "For the under 11s" and "my 10 minute talk" name none: only what is marked as a length is one. */
function lengthIn(
  { length, form, impliedForm }: Understood,
  passages: MarkedPassage[],
): AskedLength | undefined {
  const lengths = passages.filter(isLength).filter(({ likelihood }) => likelihood >= LIKELY)
  // Of a summary, any length is one that it is to have.
  if (lengths.length === 0) return (form ?? impliedForm) === 'summary' ? length : undefined
  const marked = length ?? lengthNamed(lengths, USUAL_MS[form ?? 'clips'])
  return marked && form === 'clips' && marked.leastMs > LONGEST_CLIP_MS ? undefined : marked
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

export function readingOf(whole: string, present = FIRST): Reading {
  const message = whole.slice(0, MOST_LETTERS).replace(/ {2,}/g, ' ')
  const key = `${JSON.stringify(present)} ${message}`
  const reading = kept.get(key) ?? read(message, present)
  kept.delete(key)
  kept.set(key, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
