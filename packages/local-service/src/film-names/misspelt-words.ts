import { knownVocabulary } from '@kavrix/request-reader'

import { stemOf } from '../english/words.ts'

/** Shorter words are mostly meant as they are written: "pls", "thx". */
const SHORTEST = 4
/** In a word of so many letters, two may be wrong. */
const LONG = 7

/** How many letters are wrong, missing, too many or swapped */
function slipsBetween(one: string, other: string): number {
  let [before, last] = [[] as number[], Array.from({ length: other.length + 1 }, (_, at) => at)]
  for (let row = 1; row <= one.length; row++) {
    const next = [row]
    for (let at = 1; at <= other.length; at++) {
      const isSame = one[row - 1] === other[at - 1]
      const isSwapped = one[row - 1] === other[at - 2] && one[row - 2] === other[at - 1]
      next.push(
        Math.min(
          last[at]! + 1,
          next[at - 1]! + 1,
          last[at - 1]! + (isSame ? 0 : 1),
          isSwapped ? before[at - 2]! + 1 : Infinity,
        ),
      )
    }
    ;[before, last] = [last, next]
  }
  return last.at(-1)!
}

const soundOf = (word: string): string =>
  word.replaceAll(/[aeiouy]/g, '').replaceAll(/(.)\1+/g, '$1')

/** The said word that somebody has most probably meant: whoever slips mostly hits the first letter, and the sound. */
function meantBy(word: string, said: ReadonlySet<string>): string | undefined {
  const mostSlips = word.length < LONG ? 1 : 2
  let best: { word: string; cost: number } | undefined
  for (const other of said) {
    if (other[0] !== word[0] || Math.abs(other.length - word.length) > mostSlips) continue
    const slips = slipsBetween(word, other)
    const cost = slips + (soundOf(word) === soundOf(other) ? 0 : 1 / 2)
    if (slips <= mostSlips && cost < (best?.cost ?? Infinity)) best = { word: other, cost }
  }
  return best?.word
}

const WORD = /(?<![\p{L}\p{N}'’@#/.-])\p{L}+(?![\p{L}\p{N}'’@/-])/gu

const ENDING = /(?:e?s|e?d|ing)$/

/** "Overtakes" is a form of a word that everybody knows. */
const isUnknown = (word: string): boolean => {
  const base = word.replace(ENDING, '')
  const isKnown = (form: string): boolean => knownVocabulary().vectorOf(form) !== undefined
  return word.length >= SHORTEST && ![word, base, `${base}e`].some(isKnown)
}

/** Whether a text holds a word that may be misspelt */
export const hasUnknownWord = (text: string): boolean => (text.match(WORD) ?? []).some(isUnknown)

/**
 * Puts right what somebody has misspelt: a word that nobody knows, and that is nearly one that their films say. How
 * these are said is only asked for where there is such a word.
 */
export function createWordSpelling(heard: () => Iterable<string>): (text: string) => string {
  let words: Set<string> | undefined
  let stems: Set<string> | undefined
  const isSaid = (word: string): boolean => {
    words ??= new Set([...heard()].map((each) => each.toLowerCase().replaceAll(/[^\p{L}]/gu, '')))
    stems ??= new Set([...words].map(stemOf))
    return stems.has(stemOf(word))
  }
  return (text) =>
    text.replaceAll(WORD, (written) => {
      const word = written.toLowerCase()
      return isUnknown(word) && !isSaid(word) ? (meantBy(word, words!) ?? written) : written
    })
}
