import { understandingOf } from '@kavrix/request-reader'

import { isSmallWord } from '../english/words.ts'
import { askedLengthOf } from './asked-length.ts'
import {
  type GrammarReading,
  grammarReadingOf,
  inReadWords,
  wordsOfItsOwn,
} from './grammar-reading.ts'
import { messageLineOf } from './message-text.ts'
import { topicNamed } from './topic-passages.ts'
import type { AskedTopic } from './topics.ts'
import { isBeyond, isSpared, moodsIn, otherRefusalsIn } from './understood-limits.ts'
import { countTold, formTold, isAskingHowMany, isOrder } from './understood-order.ts'
import { topicsTold } from './understood-topics.ts'

/** What one message asks for, whatever was said before it. */
export type Reading = GrammarReading & {
  /** Nobody can tell whether these are to be in it or to stay out. */
  unclear: AskedTopic[]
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
    unclear: [],
  }
}

function read(message: string, isLater: boolean): Reading {
  const settled = settledBy(message)
  if (settled) return settled
  const said = wordsOfItsOwn(messageLineOf(message))
  const reading = grammarReadingOf(said, isLater)
  if (reading.isForeign) return { ...reading, unclear: [] }
  const understanding = understandingOf(said)
  const { about: wanted, ...topics } = topicsTold(said, understanding, reading)
  const about = wanted.filter((topic) => !isSpared(topic, reading.beyond))
  const isAbout = about.length > 0
  const forms = formTold(understanding, reading, about.length)
  if (isAskingHowMany(message))
    return { ...reading, about, ...topics, form: undefined, count: undefined, isQuestion: true }
  const tastes = [
    ...reading.tastes.filter((taste) => !isSmallWord(taste.toLowerCase())),
    ...otherRefusalsIn(said, understanding, reading),
  ]
  const count = countTold(said, understanding, reading, about.length)
  // Of several teasers, each is a clip.
  if (forms.form === 'teaser' && count !== undefined && count > 1) forms.form = 'clips'
  return {
    ...reading,
    ...topics,
    about,
    ...forms,
    // Clips are shorter than what is made of the whole.
    length: askedLengthOf(inReadWords(said), forms.form !== 'clips', forms.form === 'summary'),
    count,
    // "All her mistakes" are no takes.
    isRetakeless: reading.isRetakeless && !about.some(({ phrase }) => /mistake/i.test(phrase)),
    tastes: [...tastes, ...moodsIn(said, understanding, tastes)],
    beyond: reading.beyond.filter((wish) => isBeyond(wish, understanding)),
    // "Why is there a boat? That part"
    isQuestion: reading.isQuestion && !isOrder(said, understanding),
    isTold: reading.isTold && !isAbout,
    isBest: reading.isBest && !isAbout,
    isOpen: reading.isOpen && !isAbout,
  }
}

/** A conversation is read again with every message. */
const MOST_KEPT = 500
const kept = new Map<string, Reading>()

export function readingOf(message: string, isLater = false): Reading {
  const key = `${isLater ? 'later' : 'first'}: ${message}`
  const reading = kept.get(key) ?? read(message, isLater)
  kept.delete(key)
  kept.set(key, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
