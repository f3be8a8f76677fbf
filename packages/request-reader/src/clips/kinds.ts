import { sumOf } from '../layers.ts'
import { readLayers } from '../saved-layers.ts'

let known: Float32Array[] | undefined

/** Where funny, sad, touching, useful, exciting and inviting sentences lie */
function directionsOfKinds(): Float32Array[] {
  const { steps, weights, columns } = readLayers('kinds', 'weight').table
  return Array.from(steps, (step, row) =>
    Float32Array.from(weights.subarray(row * columns, (row + 1) * columns), (each) => each * step),
  )
}

const alike = (left: Float32Array, right: Float32Array): number =>
  left.reduce((sum, value, at) => sum + value * right[at]!, 0)

export const meanOf = (all: Float32Array[]): Float32Array =>
  all.reduce(sumOf).map((sum) => sum / all.length)

/** What kind of thing each sentence of a film tells, as seen from all of it, by where their meanings lie */
export function kindsOf(meanings: Float32Array[]): Float32Array[] {
  known ??= directionsOfKinds()
  const kinds = meanings.map((meaning) =>
    Float32Array.from(known!, (direction) => alike(direction, meaning)),
  )
  if (kinds.length === 0) return []
  const ofFilm = meanOf(kinds)
  return kinds.map((own) => own.map((value, at) => value - ofFilm[at]!))
}
