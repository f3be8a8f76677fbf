import type { Act, MarkedPassage } from '@kavrix/request-reader'

import { grammarReadingOf } from './grammar/grammar-reading.ts'
import { placesNamed } from './marked/film-parts.ts'
import type { Reading } from './reading-record.ts'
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

const COLOR = /^I want this colou?r: (#[\da-f]{6})$/i
const COUNT = /^(\d+) clips?$/
const OFFER = /^1 clip from ([\d:]+ to [\d:]+)$/
/** "Cancel that please", "no more, thanks" */
const END =
  /^\W*(?:(?:please|actually|ok|oh|no|i|we|just)\b[\s,]*)*(?:(?:cancel|stop|abort|never ?mind|forget)(?: (?:it|that|this))?(?: please)?\W*$|no more\b(?! than)|(?:don't|do not) (?:need|want|make) any more\b)/i
const AGAIN =
  /^\W*(?:prepare the same brief again\b|(?:please )?(?:make|do) (?:it|that|this|them) again(?:,? please)?\W*$)/i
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

const passage = (mark: MarkedPassage['mark'], text: string): MarkedPassage => ({
  mark,
  text,
  start: 0,
  likelihood: 1,
  contrary: 0,
})

/** What the assistant's own buttons say needs no reader. */
export function ownReplyIn(message: string): Reading | undefined {
  const text = inEnglish(message).trim()
  const looks = Object.hasOwn(LOOKS, text) ? LOOKS[text] : undefined
  const [, color] = COLOR.exec(text) ?? []
  const [, count] = COUNT.exec(text) ?? []
  const [, place] = OFFER.exec(text) ?? []
  const isEnd = END.test(text)
  const isAgain = AGAIN.test(text)
  if (!looks && !color && !count && !place && !isEnd && !isAgain) return undefined
  const said: Reading = {
    ...grammarReadingOf(''),
    ...NOTHING_OPEN,
    places: [],
    acts: ['change'] satisfies Act[],
    passages: [],
    text,
  }
  if (isAgain) return { ...said, acts: ['go'], isAgain }
  if (isEnd) return { ...said, acts: ['chat'], isEnd }
  if (looks) return { ...said, looks: { ...said.looks, ...looks } }
  if (color) return { ...said, looks: { ...said.looks, color: color.toUpperCase() } }
  const passages = [passage('count', count ?? '1'), ...(place ? [passage('from', place)] : [])]
  const places = place ? placesNamed(place, false) : []
  return { ...said, form: 'clips', count: Number(count ?? 1), places, passages }
}
