import { knownVocabulary } from '@kavrix/request-reader'

import { stemOf, wordsIn } from '../english/words.ts'
import type { Film } from './film.ts'

const SHORTEST = 6

/** One letter too many, or too few */
function isNear(one: string, other: string): boolean {
  const [short, long] = one.length < other.length ? [one, other] : [other, one]
  return (
    long.length === short.length + 1 &&
    [...long].some((_, at) => long.slice(0, at) + long.slice(at + 1) === short)
  )
}

/** "The alotment", for a film that is called so */
export function withNamesSpelt(text: string, films: Film[]): string {
  const names = films.flatMap(({ name, fileName }) =>
    wordsIn(`${name ?? ''} ${fileName}`.replaceAll(/[_.-]/g, ' ').toLowerCase()),
  )
  const stems = new Set(names.map(stemOf))
  return text.replaceAll(/\p{L}+/gu, (word) => {
    const said = word.toLowerCase()
    const isKnown =
      said.length < SHORTEST ||
      stems.has(stemOf(said)) ||
      knownVocabulary().vectorOf(said) !== undefined
    return (isKnown ? undefined : names.find((name) => isNear(said, name))) ?? word
  })
}
