import { valueOf } from '../messages/values.ts'

const ORDINALS = 'first second third fourth fifth sixth seventh eighth'.split(' ')
export const LAST = new Set(['last', 'final'])
const THROUGH = new Set(['to', 'through', '-', '–'])

/** "3" as well as "third", and "middle" of so many; 0 where a word names none */
function placeNamedBy(word: string, count = 0): number {
  if (word === 'middle') return count % 2 === 1 ? (count + 1) / 2 : 0
  return /^\d{1,2}$/.test(word) ? Number(word) : ORDINALS.indexOf(word) + 1
}

const placesFrom = (first: number, last: number): number[] =>
  Array.from({ length: last - first + 1 }, (_, at) => first + at)

type Span = [words: number, first: number, last: number]

/** How many of these words name several places together, and the first and the last of these */
function spanNamedBy([word = '', following = '', end = '']: string[], count: number): Span {
  const several = Math.floor(valueOf(following) ?? 0)
  if (THROUGH.has(following)) return [3, placeNamedBy(word), placeNamedBy(end)]
  if (word === 'first') return [2, 1, several]
  return LAST.has(word) ? [2, count - several + 1, count] : [0, 0, 0]
}

/**
 * Of each word the places, among so many, that it names: each of "first two", "last 3" and "2 to 4"
 * names them all.
 */
export function namedPlaces(words: string[], count: number): number[][] {
  const plain = words.map((word) => word.toLowerCase())
  const named = plain.map((word) =>
    [placeNamedBy(word, count)].filter((place) => place > 0 && place <= count),
  )
  for (const at of plain.keys()) {
    const [length, first, last] = spanNamedBy(plain.slice(at, at + 3), count)
    if (first > 0 && first < last && last <= count)
      named.fill(placesFrom(first, last), at, at + length)
  }
  return named
}
