import { readFileSync } from 'node:fs'

/** How many different pieces of words the network tells apart. */
const PIECES = 4096
const PIECE_LENGTH = 3
/** What a vector's whole numbers stand for. */
const STEP = 1 / 24

const fileOf = (name: string): Buffer => readFileSync(new URL(`../model/${name}`, import.meta.url))

/** What is known of English words before any request is read: those used alike lie side by side. */
export type Vocabulary = {
  size: number
  /** None for a word that is not known, such as one with a slip in it. */
  vectorOf: (word: string) => Float32Array | undefined
}

const plainOf = (word: string): string => word.toLowerCase().replaceAll('’', "'")

function readVocabulary(): Vocabulary {
  const words = fileOf('words.txt').toString('utf8').trimEnd().split('\n')
  const places = new Map(words.map((word, place) => [word, place]))
  const bytes = fileOf('vectors.bin')
  const size = bytes.length / words.length
  const vectors = new Int8Array(bytes.buffer, bytes.byteOffset, bytes.length)
  return {
    size,
    vectorOf: (word) => {
      const plain = plainOf(word)
      // "John's" is known as "John".
      const place = places.get(plain) ?? places.get(plain.split("'")[0]!)
      if (place === undefined) return undefined
      return Float32Array.from(
        vectors.subarray(place * size, (place + 1) * size),
        (whole) => whole * STEP,
      )
    },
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
