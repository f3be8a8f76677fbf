import { knownVocabulary, ofEachText } from '@kavrix/request-reader'

import { wordsWithTagsIn } from './grammar.ts'
import { isSmallWord, listed, stemOf } from './words.ts'

const MOST = 3
const SHORTEST = 3
/** How frequent a word is of which nobody knows */
const SELDOM = 60_000
/** Many stories have some, and none is about them. */
const VAGUE =
  listed(`bit couple course day days end evening half hour hours job kind lady life lot man men minute
  minutes moment month months morning name night number ones part people person place question rest rid room row second seconds set
  side sort story thing things time times way week weeks whole woman word words world year years`)

type Thing = { text: string; at: number; count: number }

/** The stories of two long films */
const MOST_KEPT = 600

const thingsIn = ofEachText(MOST_KEPT, (text): Map<string, Thing> => {
  const things = new Map<string, Thing>()
  for (const [at, word] of wordsWithTagsIn(text).entries()) {
    const isThing = word.is('Noun') && !word.is('Pronoun', 'Possessive', 'Date', 'Value')
    // "O'clock", and what was misheard
    const isOdd = word.plain.length < SHORTEST || /['’]/.test(word.plain)
    if (!isThing || isOdd || VAGUE.has(word.plain) || isSmallWord(word.plain)) continue
    const stem = stemOf(word.plain)
    const known = things.get(stem)
    if (known) known.count++
    else things.set(stem, { text: word.is('ProperNoun') ? word.text : word.plain, at, count: 1 })
  }
  return things
})

/** The things by which each of some stories is told apart from the others: "baby, dentist, horses" */
export function subjectsOf(stories: string[]): string[][] {
  const { placeOf } = knownVocabulary()
  const ofEach = stories.map(thingsIn)
  const storiesWith = new Map<string, number>()
  for (const stem of ofEach.flatMap((things) => [...things.keys()]))
    storiesWith.set(stem, (storiesWith.get(stem) ?? 0) + 1)
  const worthOf = ([stem, { text, count }]: [string, Thing]): number =>
    ((1 + Math.log(count)) * Math.log(2 + (placeOf(text) ?? SELDOM))) / storiesWith.get(stem)!
  return ofEach.map((things) =>
    [...things]
      .toSorted((one, other) => worthOf(other) - worthOf(one))
      .slice(0, MOST)
      .map(([, thing]) => thing)
      .toSorted((one, other) => one.at - other.at)
      .map(({ text }) => text),
  )
}
