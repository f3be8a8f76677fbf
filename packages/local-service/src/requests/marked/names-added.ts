import type { MarkedPassage } from '@kavrix/request-reader'

import { wordsWithTagsIn } from '../../english/grammar.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { isMood } from '../words/moods.ts'

const ADDED =
  /(?:,? (?:and|plus)|,) (?!(?:and|plus)\b)((?:(?:the|my|our|his|her) )?[\p{L}'’-]+(?: [\p{L}'’-]+)?),? (?:too|as well|of course|obviously|naturally)\b/giu

const isName = (words: string): boolean =>
  tellingStemsIn(words).length > 0 &&
  !isMood(words) &&
  wordsWithTagsIn(words).every((word) => !word.is('Verb', 'Adverb', 'Expression', 'Pronoun'))

/** "The goose has to be in, and Mabel of course": who adds a name to what they want wants that, too. */
export function withNamesAdded(passages: MarkedPassage[], whole: string): MarkedPassage[] {
  const first = passages.find(({ mark }) => mark === 'wanted')
  if (!first) return passages
  const added = [...whole.matchAll(ADDED)].flatMap(
    ({ index, 0: all, 1: text }): MarkedPassage[] => {
      const start = index + all.indexOf(text!)
      const isMarked = passages.some(
        (each) => each.start < start + text!.length && each.start + each.text.length > start,
      )
      return start < first.start || isMarked || !isName(text!)
        ? []
        : [{ ...first, text: text!, start }]
    },
  )
  return [...passages, ...added].toSorted((one, other) => one.start - other.start)
}

const LABELLING = /^ ?(?:\(|(?:ones?|clips?|videos?) (?:about|on|with) )$/i

/**
 * "2 patient stories (the pea and the bride)", "1 personal one about her father": what stands before the things
 * themselves only says what they are.
 */
export const withoutLabels = (passages: MarkedPassage[], whole: string): MarkedPassage[] =>
  passages.filter(({ mark, start, text }, at) => {
    const next = passages.slice(at + 1).find((each) => each.mark === 'wanted')
    const between = next ? whole.slice(start + text.length, next.start) : ''
    const isLabel = passages[at - 1]?.mark === 'some' && LABELLING.test(between)
    return mark !== 'wanted' || !isLabel || (isMood(text) && !between.includes('('))
  })
