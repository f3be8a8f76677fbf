/*
 * Splits a sentence at white space into words, each with its bare form, stem, rarity and whether a
 * mark ends it.
 */
import { stemOf } from '../messages/echoes.ts'
import { knownVocabulary } from '../vocabulary.ts'

const MARKS = ',;:.!?…–—'
const SIGNS = /^[,;:.!?…–—"'“”()]+|[,;:.!?…–—"'“”()]+$/g
const UNKNOWN_RARITY = 1

export type SaidWord = {
  text: string
  bare: string
  stem?: string
  rarity: number
  isMarked: boolean
}
export type Sentence = { words: SaidWord[]; isAsking: boolean }

/** From 0 for the most frequent word to about 1 */
function rarityOf(word: string): number {
  const place = knownVocabulary().placeOf(word)
  // Place 0 gives ln 2 / 11, about 0.06; about 1 is reached near place 60,000.
  return place === undefined ? UNKNOWN_RARITY : Math.log(place + 2) / 11
}

export const sentenceOf = (text: string): Sentence => ({
  words: (text.match(/\S+/g) ?? []).map((word) => {
    // Only the ends are stripped: “don't,” keeps its apostrophe, and a lone dash becomes empty.
    const bare = word.replaceAll(SIGNS, '')
    const isMarked = MARKS.includes(word.at(-1)!)
    return { text: word, bare, stem: stemOf(bare), rarity: rarityOf(bare), isMarked }
  }),
  isAsking: text.trimEnd().endsWith('?'),
})
