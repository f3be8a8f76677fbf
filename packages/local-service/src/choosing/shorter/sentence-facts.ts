import { ofEachText } from '@kavrix/request-reader'

import { wordsWithTagsIn, type Word } from '../../english/grammar.ts'
import { isSmallWord, listed, stemOf, tellingStemsIn } from '../../english/words.ts'
import { isFragment, leansOnEarlier } from '../leaning.ts'
import { type Person, personsIn } from '../named-persons.ts'

const [ONE_THING, SEVERAL] = [listed('it its'), listed('they them their')]
const POINTING = listed('it its that this those these')
const KNOWN = listed('the that this these those his her its their')
/** "The old red bicycle" */
const WORDS_BETWEEN = 3
const SHORT = 6
/** The sentences of two long films */
const MOST_KEPT = 1_000

type Thing = { stem: string; isSeveral: boolean; isPerson: boolean; isKnown: boolean }

/** What a sentence names, and what it only means */
export type SentenceFacts = {
  stems: Set<string>
  /** Two telling words that stand together, by their stems: "nine pence" */
  phrases: Set<string>
  things: Thing[]
  named: Set<Person>
  meant: Set<Person>
  meansThing: boolean
  meansSeveral: boolean
  isPointing: boolean
  isLeaning: boolean
  isAsking: boolean
  isShort: boolean
  /** "Just pulled it off his face", "Not a scratch on him" */
  isFragment: boolean
}

const plainOf = ({ plain }: Word): string => plain.split("'")[0]!

const isThing = (word: Word): boolean =>
  word.is('Noun') && !word.is('Pronoun', 'Possessive', 'Date') && !isSmallWord(word.plain)

export const factsOf = ofEachText(MOST_KEPT, (text): SentenceFacts => {
  const words = wordsWithTagsIn(text)
  const plain = words.map(plainOf)
  const things = words.flatMap((word, at) => {
    if (!isThing(word)) return []
    const before = plain.slice(Math.max(0, at - WORDS_BETWEEN), at)
    const isKnown = before.some((each) => KNOWN.has(each))
    const isPerson = personsIn(`a ${word.plain}`).named.size > 0
    return { at, stem: stemOf(word.plain), isSeveral: word.is('Plural'), isPerson, isKnown }
  })
  /** Whether such a word stands before anything in its own sentence that it could mean */
  const isOpen = (pronouns: Set<string>, isMeant: (thing: Thing) => boolean): boolean => {
    const place = plain.findIndex((each) => pronouns.has(each))
    return place !== -1 && !things.some((each) => each.at < place && isMeant(each))
  }
  /** "After that", but not "after that day" */
  const isPointing = words.some(
    (word, at) =>
      /^th(?:at|is)$/.test(word.plain) &&
      words[at - 1]?.is('Preposition') &&
      !words[at + 1]?.is('Noun', 'Adjective'),
  )
  const { named, meant } = personsIn(text)
  const verb = words.findIndex((word) => word.is('Verb'))
  const subject = words.findIndex((word) => word.is('Noun', 'Pronoun'))
  const stems = words.map((word) => tellingStemsIn(word.text)[0])
  const phrases = stems.flatMap((stem, at) =>
    stem && stems[at + 1] ? `${stem} ${stems[at + 1]}` : [],
  )
  return {
    stems: new Set(tellingStemsIn(text)),
    phrases: new Set(phrases),
    things,
    named,
    meant,
    meansThing: isOpen(ONE_THING, ({ isSeveral, isPerson }) => !isSeveral && !isPerson),
    meansSeveral: named.size === 0 && isOpen(SEVERAL, ({ isSeveral }) => isSeveral),
    isPointing: isPointing || POINTING.has(plain[0] ?? ''),
    isLeaning: leansOnEarlier(text, false),
    isAsking: text.includes('?'),
    isShort: words.length < SHORT,
    isFragment: isFragment(text) || subject === -1 || subject > verb,
  }
})
