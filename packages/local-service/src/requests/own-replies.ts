import { grammarReadingOf } from './grammar/grammar-reading.ts'
import { topicNamed } from './networks/topic-passages.ts'
import type { Reading } from './reading.ts'
import { inEnglish } from './words/own-sentences.ts'

/** Nothing that the assistant would have to ask or say */
export const NOTHING_OPEN = {
  unclear: [],
  tastes: [],
  captionLooks: [],
  vagueLengths: [],
  isOfSeveralLengths: false,
  leftAside: [],
  isTooLong: false,
}

/** What a request says itself once a change of its results is asked for. */
export const THE_SAME = 'the same moments'

/** The answer to the question whether something is to be seen; nobody has to guess at it. */
const SETTLED = /^(with|without) “([^”]+)”$/i
const COLOR = /^I want this colou?r: (#[\da-f]{6})$/i
const LOOKS: Record<string, Partial<Reading['looks']>> = {
  'A fast one, please': { level: 'basic' },
  'A professional one, please': { level: 'advanced' },
  'Use the minimal style': { family: 'minimal' },
  'Use the bold style': { family: 'bold' },
  'Use the informative style': { family: 'info' },
  'Use the elegant style': { family: 'elegant' },
  'Use the fun style': { family: 'fun' },
  'Use the aesthetic style': { family: 'aesthetic' },
  'You pick the style': { family: 'auto' },
}

/** What the assistant's own buttons say, and lines that it adds to a request, need no reader. */
export function ownReplyIn(message: string): Reading | undefined {
  const text = inEnglish(message).trim()
  const looks = Object.hasOwn(LOOKS, text) ? LOOKS[text] : undefined
  const [, color] = COLOR.exec(text) ?? []
  const [, word, phrase] = SETTLED.exec(text) ?? []
  if (!looks && !color && !phrase && text !== THE_SAME) return undefined
  const nothing = { ...grammarReadingOf('', false), places: [], ...NOTHING_OPEN }
  if (text === THE_SAME) return { ...nothing, isOfSame: true }
  if (looks) return { ...nothing, looks: { ...nothing.looks, ...looks } }
  if (color) return { ...nothing, looks: { ...nothing.looks, color: color.toUpperCase() } }
  const topics = [topicNamed(phrase!)]
  return { ...nothing, [word!.toLowerCase() === 'with' ? 'about' : 'without']: topics }
}
