import { readFileSync } from 'node:fs'

import type { Sequence } from './layers.ts'
import { type Laid, laid, linearOfEach, type Matrix } from './multiplying.ts'

type Shapes = Record<string, [number, number?]>

type Layers = {
  layerOf: (name: string) => Laid
  biasOf: (name: string) => Float32Array
  /** What a layer makes of each of these */
  through: (layer: string, inputs: Sequence) => Sequence
  /** The matrix of which single rows are taken */
  table: Matrix
}

/** The layers lie one behind the other in one file, each behind its bias or the steps of its rows. */
export function readLayers(network: string, table?: string): Layers {
  const fileOf = (ending: string): Buffer =>
    readFileSync(new URL(`../model/${network}.${ending}`, import.meta.url))
  const shapes = JSON.parse(fileOf('json').toString('utf8')) as Shapes
  const { buffer } = Uint8Array.from(fileOf('bin'))
  const layers = new Map<string, Laid>()
  const biases = new Map<string, Float32Array>()
  let rowsOfTable: Matrix | undefined
  let start = 0
  const nextBytes = (count: number): ArrayBuffer => buffer.slice(start, (start += count))
  for (const [name, [rows, columns]] of Object.entries(shapes)) {
    const numbers = new Float32Array(nextBytes(rows * Float32Array.BYTES_PER_ELEMENT))
    if (columns === undefined) {
      biases.set(name, numbers)
      continue
    }
    const matrix = { columns, weights: new Int8Array(nextBytes(rows * columns)), steps: numbers }
    if (name === table) rowsOfTable = matrix
    else layers.set(name, laid(matrix))
  }
  const layerOf = (name: string): Laid => layers.get(name)!
  const biasOf = (name: string): Float32Array => biases.get(name)!
  return {
    layerOf,
    biasOf,
    through: (layer, inputs) =>
      linearOfEach(layerOf(`${layer}.weight`), biasOf(`${layer}.bias`), inputs),
    table: rowsOfTable!,
  }
}
