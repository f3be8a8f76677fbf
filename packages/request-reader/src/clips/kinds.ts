import { sumOf } from '../layers.ts'
import type { Matrix } from '../multiplying.ts'
import { readLayers } from '../saved-layers.ts'

/** How much each direction of a meaning tells of each kind */
let table: Matrix | undefined

export const meanOf = (all: Float32Array[]): Float32Array =>
  all.reduce(sumOf).map((sum) => sum / all.length)

/** How funny, sad, touching, useful, exciting and inviting a sentence is */
function kindsBy(meaning: Float32Array): Float32Array {
  const { columns, steps, weights } = (table ??= readLayers('kinds', 'weight').table)
  return steps.map((step, kind) => {
    let sum = 0
    for (let at = 0; at < columns; at++) sum += weights[kind * columns + at]! * meaning[at]!
    return step * sum
  })
}

function asSeenFromAll(kinds: Float32Array[]): Float32Array[] {
  if (kinds.length === 0) return []
  const ofFilm = meanOf(kinds)
  return kinds.map((own) => own.map((value, at) => value - ofFilm[at]!))
}

/**
 * What kind of thing each sentence of a film tells, as seen from all of it, by where their meanings lie: with just that
 * the network has learnt what becomes of clips.
 */
export const kindsOf = (meanings: Float32Array[]): Float32Array[] =>
  asSeenFromAll(meanings.map(kindsBy))
