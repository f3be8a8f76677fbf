import { readFileSync } from 'node:fs'

import { ofEachText } from './read-once.ts'

/** How many different pieces of words the network tells apart. */
const PIECES = 4096
const PIECE_LENGTH = 3
/** How many different words some long films say */
const MOST_KEPT = 20_000
/** What a vector's whole numbers stand for. */
const STEP = 1 / 24

const fileOf = (name: string): Buffer => readFileSync(new URL(`../model/${name}`, import.meta.url))

/** What is known of English words before any request is read: those used alike lie side by side. */
export type Vocabulary = {
  size: number
  /** None for a word that is not known, such as one with a slip in it. */
  vectorOf: (word: string) => Float32Array | undefined
  /** The same with a length of one */
  directionOf: (word: string) => Float32Array | undefined
  /** Among all known words, the most frequent one first */
  placeOf: (word: string) => number | undefined
}

const plainOf = (word: string): string => word.toLowerCase().replaceAll('’', "'")

function readVocabulary(): Vocabulary {
  const words = fileOf('words.txt').toString('utf8').trimEnd().split('\n')
  const places = new Map(words.map((word, place) => [word, place]))
  const bytes = fileOf('vectors.bin')
  const size = bytes.length / words.length
  const vectors = new Int8Array(bytes.buffer, bytes.byteOffset, bytes.length)
  const placeOf = (word: string): number | undefined => {
    const plain = plainOf(word)
    // "John's" is known as "John".
    return places.get(plain) ?? places.get(plain.split("'")[0]!)
  }
  const vectorOf = (word: string): Float32Array | undefined => {
    const place = placeOf(word)
    if (place === undefined) return undefined
    // A plain loop takes a tenth of the time.
    const vector = new Float32Array(size)
    for (let at = 0; at < size; at++) vector[at] = vectors[place * size + at]! * STEP
    return vector
  }
  return {
    size,
    placeOf,
    vectorOf,
    directionOf: ofEachText(MOST_KEPT, (word) => {
      const vector = vectorOf(word)
      const length = vector && Math.hypot(...vector)
      return length ? vector.map((value) => value / length) : undefined
    }),
  }
}

let known: Vocabulary | undefined

export const knownVocabulary = (): Vocabulary => (known ??= readVocabulary())

function hashOf(text: string): number {
  let hash = 2_166_136_261
  for (const letter of text) hash = Math.imul(hash ^ letter.codePointAt(0)!, 16_777_619)
  return (hash >>> 0) % PIECES
}

/** The word itself and its parts of three letters, which tell of a word that is misspelt. */
export function piecesOf(word: string): number[] {
  const letters = [...`<${plainOf(word)}>`]
  const parts = letters.slice(PIECE_LENGTH - 1).map((_, at) => letters.slice(at, at + PIECE_LENGTH))
  return [letters, ...parts].map((part) => hashOf(part.join('')))
}
