import { readFileSync } from 'node:fs'

import type { Matrix } from '../multiplying.ts'
import { ofEachText } from '../read-once.ts'
import { readLayers } from '../saved-layers.ts'

/** The words of some long films */
const MOST_KEPT = 20_000

type Known = { places: Map<string, number>; table: Matrix }

let known: Known | undefined

function readKnown(): Known {
  const file = new URL('../../model/associations.txt', import.meta.url)
  const stems = readFileSync(file, 'utf8').trimEnd().split('\n')
  const { table } = readLayers('associations', 'directions.weight')
  return { places: new Map(stems.map((stem, place) => [stem, place])), table }
}

/** Words that are said of the same things lie close together, by their stems: "glacier" near "climate". */
export const associationOf = ofEachText(MOST_KEPT, (stem): Float32Array | undefined => {
  const { places, table } = (known ??= readKnown())
  const place = places.get(stem)
  if (place === undefined) return undefined
  const { columns, steps, weights } = table
  return Float32Array.from(
    weights.subarray(place * columns, (place + 1) * columns),
    (weight) => weight * steps[place]!,
  )
})
