/*
 * Loads a network's named layers from disk and gives back a function that turns the words of a
 * text into likelihoods. Each word becomes one vector that passes an entry layer with tanh and
 * then two memory layers, each run in both directions over the whole text. The resulting states
 * give one row of parts and manners for each word, while their highest values, place by place,
 * give forms and single for the text as a whole. The files are read once, when the network is
 * made, and not for each text.
 */
import { readFileSync } from 'node:fs'

import {
  linear,
  type Matrix,
  type MemoryLayer,
  rememberedBothWays,
  type Sequence,
  softmax,
} from './layers.ts'
import { piecesOf, type Vocabulary } from './vocabulary.ts'

/**
 * How likely each word plays each part and tells of each manner, each form is meant, and whether
 * it is one clip; in the order of the training.
 */
export type Likelihoods = {
  parts: number[][]
  manners: number[][]
  forms: number[]
  single: number[]
}

export type Network = (words: string[]) => Likelihoods

type Shapes = Record<string, [number, number?]>

/** The layers lie one behind the other in one file. */
function readLayers(network: string): (name: string) => Matrix {
  const fileOf = (ending: string): Buffer =>
    readFileSync(new URL(`../model/${network}.${ending}`, import.meta.url))
  const shapes = JSON.parse(fileOf('json').toString('utf8')) as Shapes
  // Copied so that the numbers start at byte 0 of a buffer of their own: a Buffer may be a view
  // into a larger one.
  const bytes = Uint8Array.from(fileOf('bin'))
  const numbers = new Float16Array(bytes.buffer)
  const layers = new Map<string, Matrix>()
  let start = 0
  // The names must stand in the order in which their numbers lie, as only the running start tells
  // where a layer begins: [2, 3] takes numbers 0 to 5, and a bias [2] behind it 6 and 7.
  for (const [name, [rows, columns = 1]] of Object.entries(shapes)) {
    const end = start + rows * columns
    layers.set(name, { rows, columns, values: Float32Array.from(numbers.subarray(start, end)) })
    start = end
  }
  return (name) => layers.get(name)!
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

function entryOf(word: string, vocabulary: Vocabulary, pieces: Matrix): Float32Array {
  const vector = vocabulary.vectorOf(word)
  // The 5 is the count of signs from shapeOf; with more of them, the last set would run over the
  // end and throw.
  const entry = new Float32Array(vocabulary.size + pieces.columns + 5)
  if (vector) entry.set(vector)
  const found = piecesOf(word)
  // The rows of a word's pieces are averaged, so with four pieces each adds a quarter; without
  // any, this stretch stays zero.
  for (const piece of found)
    for (let at = 0; at < pieces.columns; at++)
      entry[vocabulary.size + at]! += pieces.values[piece * pieces.columns + at]! / found.length
  entry.set(shapeOf(word, vector !== undefined), vocabulary.size + pieces.columns)
  return entry
}

/**
 * [1, -2] and [0, 3] give [1, 3]. There is no starting value, so reduce throws where there are no
 * states.
 */
const highestOf = (states: Sequence): Float32Array =>
  states.reduce((highest, state) => highest.map((value, at) => Math.max(value, state[at]!)))

/** A text of forty words takes it some fifty milliseconds. */
export function readNetwork(name: string, vocabulary: Vocabulary): Network {
  const layerOf = readLayers(name)
  const memoryOf = (suffix: string): MemoryLayer => ({
    fromInput: layerOf(`memory.weight_ih_${suffix}`),
    inputBias: layerOf(`memory.bias_ih_${suffix}`),
    fromState: layerOf(`memory.weight_hh_${suffix}`),
    stateBias: layerOf(`memory.bias_hh_${suffix}`),
  })
  const memories = ['l0', 'l1'].map((layer) => [memoryOf(layer), memoryOf(`${layer}_reverse`)])
  const through = (layer: string, input: Float32Array): Float32Array =>
    linear(layerOf(`${layer}.weight`), layerOf(`${layer}.bias`), input)

  return (words) => {
    const entries = words.map((word) =>
      through('entry', entryOf(word, vocabulary, layerOf('pieces.weight'))).map(Math.tanh),
    )
    const states = memories.reduce<Sequence>(
      (inputs, [forwards, backwards]) => rememberedBothWays(forwards!, backwards!, inputs),
      entries,
    )
    const likelihoodsBy = (layer: string, state: Float32Array): number[] =>
      softmax(through(layer, state))
    const highest = highestOf(states)
    return {
      parts: states.map((state) => likelihoodsBy('part', state)),
      manners: states.map((state) => likelihoodsBy('manner', state)),
      forms: likelihoodsBy('form', highest),
      single: likelihoodsBy('single', highest),
    }
  }
}
