import { sumOf } from '../layers.ts'
import type { Matrix } from '../multiplying.ts'
import { readLayers } from '../saved-layers.ts'
import { tokensIn } from '../tokens.ts'
import { knownVocabulary } from '../vocabulary.ts'

/** How much each direction of a meaning, and then each of the most frequent words, tells of each kind */
const tables = new Map<string, Matrix>()

function tableOf(name: string): Matrix {
  const table = tables.get(name) ?? readLayers(name, 'weight').table
  tables.set(name, table)
  return table
}

export const meanOf = (all: Float32Array[]): Float32Array =>
  all.reduce(sumOf).map((sum) => sum / all.length)

/** How funny, sad, touching, useful, exciting and inviting a sentence is */
const kindsBy = (
  { columns, steps, weights }: Matrix,
  meaning: Float32Array,
  places: number[] = [],
): Float32Array =>
  steps.map((step, kind) => {
    const own = kind * columns
    let sum = 0
    for (let at = 0; at < meaning.length; at++) sum += weights[own + at]! * meaning[at]!
    for (const place of places) sum += weights[own + meaning.length + place]!
    return step * sum
  })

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
  asSeenFromAll(meanings.map((meaning) => kindsBy(tableOf('kinds'), meaning)))

/** The same by their words, too, which tells more stories apart */
export function kindsSaid(sentences: string[], meanings: Float32Array[]): Float32Array[] {
  const table = tableOf('said-kinds')
  const { placeOf } = knownVocabulary()
  const kinds = meanings.map((meaning, at) => {
    const most = table.columns - meaning.length
    const places = tokensIn(sentences[at]!).map(({ text }) => placeOf(text) ?? most)
    return kindsBy(
      table,
      meaning,
      [...new Set(places)].filter((place) => place < most),
    )
  })
  return asSeenFromAll(kinds)
}
