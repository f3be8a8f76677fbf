/*
 * Reads the words of a text with a saved network. Each word becomes an entry made of its vector,
 * its pieces and its shape, to which the caller's own facts about it are added. Two memory layers
 * then go over the entries in both directions, the second over the states of the first. The
 * resulting states can be scored by any layer the caller names.
 */
import { readFileSync } from 'node:fs'

import { type MemoryLayer, rememberedBothWays, type Sequence, softmax, tanh } from './layers.ts'
import { type Laid, laid, linear, linearOfEach, type Matrix } from './multiplying.ts'
import { knownVocabulary, piecesOf } from './vocabulary.ts'

type Shapes = Record<string, [number, number?]>
const PIECES = 'pieces.weight'

/** The layers lie one behind the other in one file, each behind its bias or the steps of its rows. */
function readLayers(network: string) {
  const fileOf = (ending: string): Buffer =>
    readFileSync(new URL(`../model/${network}.${ending}`, import.meta.url))
  const shapes = JSON.parse(fileOf('json').toString('utf8')) as Shapes
  // A Buffer may begin inside a larger pool, while this copy begins at 0, from where the offsets
  // are counted.
  const { buffer } = Uint8Array.from(fileOf('bin'))
  const layers = new Map<string, Laid>()
  const biases = new Map<string, Float32Array>()
  let pieces: Matrix | undefined
  let start = 0
  // Cutting out a copy keeps the floats aligned: 3 rows of 5 columns take 12 bytes of steps and 15
  // of weights, so the next layer starts at 27, where a Float32Array cannot be laid over the
  // buffer.
  const nextBytes = (count: number): ArrayBuffer => buffer.slice(start, (start += count))
  // The shapes must be listed in the order of the bytes, as nothing else tells where a layer
  // starts.
  for (const [name, [rows, columns]] of Object.entries(shapes)) {
    const numbers = new Float32Array(nextBytes(rows * Float32Array.BYTES_PER_ELEMENT))
    if (columns === undefined) {
      biases.set(name, numbers)
      continue
    }
    const matrix = { columns, weights: new Int8Array(nextBytes(rows * columns)), steps: numbers }
    // The pieces stay plain rows, because entryOf picks single ones out of them.
    if (name === PIECES) pieces = matrix
    else layers.set(name, laid(matrix))
  }
  return {
    layerOf: (name: string): Laid => layers.get(name)!,
    biasOf: (name: string): Float32Array => biases.get(name)!,
    pieces: pieces!,
  }
}

const isIn = (sign: string, signs: string): boolean => signs.includes(sign)

/** What letters and signs tell that no word does. */
const shapeOf = (word: string, isKnown: boolean): number[] =>
  [
    /^\p{Nd}+$/u.test(word),
    /^\p{Lu}/u.test(word),
    /^[^\p{L}\p{N}]/u.test(word),
    isIn(word, '.!?;⏎'),
    isKnown,
  ].map(Number)

function entryOf(word: string, { columns, weights, steps }: Matrix): Float32Array {
  const vocabulary = knownVocabulary()
  const vector = vocabulary.vectorOf(word)
  const entry = new Float32Array(vocabulary.size + columns + 5)
  if (vector) entry.set(vector)
  const found = piecesOf(word)
  for (const piece of found) {
    // The pieces are averaged, repeated ones too: "a" gives "<a>" twice, and the two halves add up
    // to its whole row.
    const share = steps[piece]! / found.length
    for (let at = 0; at < columns; at++)
      entry[vocabulary.size + at]! += weights[piece * columns + at]! * share
  }
  entry.set(shapeOf(word, vector !== undefined), vocabulary.size + columns)
  return entry
}

const sumOf = (left: Float32Array, right: Float32Array): Float32Array =>
  left.map((value, at) => value + right[at]!)

/**
 * The highest value at each place over all words. It needs at least one word, since reduce throws
 * on an empty list without a start.
 */
const highestOf = (states: Sequence): Float32Array =>
  states.reduce((highest, state) => highest.map((value, at) => Math.max(value, state[at]!)))

/** What a network makes of words, before it is asked anything about them. */
export type Trunk = {
  /** Of each word, beside what else is known of it, and of all of them together */
  read: (words: string[], known: Sequence) => { states: Sequence; highest: Float32Array }
  scoresBy: (layer: string, state: Float32Array) => Float32Array
  likelihoodsBy: (layer: string, state: Float32Array) => number[]
}

export function readTrunk(name: string): Trunk {
  const { layerOf, biasOf, pieces } = readLayers(name)
  const memoryOf = (suffix: string): MemoryLayer => ({
    fromInput: layerOf(`memory.weight_ih_${suffix}`),
    fromState: layerOf(`memory.weight_hh_${suffix}`),
    bias: sumOf(biasOf(`memory.bias_ih_${suffix}`), biasOf(`memory.bias_hh_${suffix}`)),
  })
  const memories = ['l0', 'l1'].map((layer) => [memoryOf(layer), memoryOf(`${layer}_reverse`)])
  const scoresBy: Trunk['scoresBy'] = (layer, input) =>
    linear(layerOf(`${layer}.weight`), biasOf(`${layer}.bias`), input)
  const entryBias = sumOf(biasOf('entry.bias'), biasOf('known.bias'))
  const entriesOf = (words: string[], known: Sequence): Sequence => {
    // What is known of a word serves as the bias of its entry, so both biases are added just once,
    // and `known` needs one row for each word, in the same order.
    const besides = linearOfEach(layerOf('known.weight'), entryBias, known)
    return words.map((word, at) =>
      linear(layerOf('entry.weight'), besides[at]!, entryOf(word, pieces)).map(tanh),
    )
  }
  return {
    read: (words, known) => {
      const states = memories.reduce<Sequence>(
        (inputs, [forwards, backwards]) => rememberedBothWays(forwards!, backwards!, inputs),
        entriesOf(words, known),
      )
      return { states, highest: highestOf(states) }
    },
    scoresBy,
    likelihoodsBy: (layer, state) => softmax(scoresBy(layer, state)),
  }
}
