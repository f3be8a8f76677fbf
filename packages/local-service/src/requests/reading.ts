import { understandingOf } from '@kavrix/request-reader'

import { type GrammarReading, grammarReadingOf, wordsOfItsOwn } from './grammar-reading.ts'
import { leftAsideIn } from './left-aside.ts'
import { looksIn } from './looks.ts'
import { messageLineOf } from './message-text.ts'
import { topicNamed } from './topic-passages.ts'
import type { AskedTopic } from './topics.ts'
import { lengthTold } from './understood-length.ts'
import { isSpared } from './understood-limits.ts'
import { countTold, formTold, isAskingHowMany, isOrder } from './understood-order.ts'
import { topicsTold } from './understood-topics.ts'
import { type Unmet, unmetIn } from './unmet-wishes.ts'

/** What one message asks for, whatever was said before it. */
export type Reading = GrammarReading &
  Unmet & {
    /** Nobody can tell whether these are to be in it or to stay out. */
    unclear: AskedTopic[]
    /** What may have been meant, and is in no part of the reading. */
    leftAside: string[]
  }

const NOTHING_OPEN = {
  unclear: [],
  tastes: [],
  captionLooks: [],
  vagueLengths: [],
  isOfSeveralLengths: false,
  leftAside: [],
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

function understood(said: string, reading: GrammarReading, isLater: boolean): Reading {
  const understanding = understandingOf(said)
  const { about: wanted, ...topics } = topicsTold(said, understanding, reading)
  const isPart = reading.isPart && wanted.length === 1
  const named = wanted
    .filter((topic) => !isSpared(topic, reading.beyond))
    .map((topic) => (isPart ? { ...topic, isOfSome: true } : topic))
  const forms = formTold(understanding, reading, named.length)
  // A summary is of everything, even if it is to end on the song.
  const about = forms.form === 'summary' ? named.filter((topic) => !topic.isOfSome) : named
  const parts = named.filter((topic) => !about.includes(topic))
  const count = countTold(said, understanding, reading, about.length)
  // Of several teasers, each is a clip.
  if (forms.form === 'teaser' && count !== undefined && count > 1) forms.form = 'clips'
  // Whoever wants all of it need not be asked what to show.
  const isWhole = (forms.form ?? forms.impliedForm) === 'edit'
  const { without, unclear } = topics
  const limits = isWhole ? { without: [...without, ...unclear], unclear: [] } : topics
  const unmet = unmetIn(said, understanding, reading, parts)
  const isAbout = about.length > 0
  return {
    ...reading,
    ...limits,
    about,
    ...forms,
    length: lengthTold(said, understanding, forms.form),
    count,
    // "All her mistakes" are no takes.
    isRetakeless: reading.isRetakeless && !about.some(({ phrase }) => /mistake/i.test(phrase)),
    ...unmet,
    // "Shorter" tells enough of clips that are planned.
    vagueLengths: unmet.vagueLengths.filter((wish) => !isLater || !looksIn(wish).length),
    leftAside: leftAsideIn(understanding, { ...topics, about }, unmet),
    // "Why is there a boat? That part"
    isQuestion: reading.isQuestion && !isOrder(said, understanding),
    isTold: reading.isTold && !isAbout,
    isBest: reading.isBest && !isAbout,
    isOpen: reading.isOpen && !isAbout,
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

export function readingOf(message: string, isLater = false): Reading {
  const key = `${isLater ? 'later' : 'first'}: ${message}`
  const reading = kept.get(key) ?? read(message, isLater)
  kept.delete(key)
  kept.set(key, reading)
  if (kept.size > MOST_KEPT) kept.delete(kept.keys().next().value!)
  return reading
}
