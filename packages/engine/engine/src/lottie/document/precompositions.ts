import { fieldOf, type JsonRecord, recordsOf } from './loose-json.ts'
import { LOTTIE_PRECOMPOSITION_LAYER } from './lottie-property.ts'

// Every use of a precomposition is a copy in the player, so a small file can unfold without bound.
const MAX_UNFOLDED_WEIGHT = 500_000
const LAYER_WEIGHT = 20
const MAX_DEPTH = 200

export const precompositionOf = (
  layer: JsonRecord,
  assets: readonly JsonRecord[],
): JsonRecord | undefined =>
  layer.ty === LOTTIE_PRECOMPOSITION_LAYER && layer.refId
    ? assets.find((asset) => asset.id === layer.refId && Array.isArray(asset.layers))
    : undefined

/** The layers of a document, and those of each of its precompositions. */
export const layerListsOf = (document: unknown): JsonRecord[][] =>
  [document, ...recordsOf(fieldOf(document, 'assets'))].map((holder) =>
    recordsOf(fieldOf(holder, 'layers')),
  )

/** The layers of a document and of its precompositions, each once. */
export const allLayersOf = (document: unknown): JsonRecord[] => layerListsOf(document).flat()

const mostCopiesOf = (shape: JsonRecord): number => {
  if (shape.ty !== 'rp') return 1
  const copies = fieldOf(shape, 'c', 'k')
  return [copies, ...recordsOf(copies).flatMap(({ s, e }) => [s, e])]
    .flat()
    .reduce<number>((most, value) => Math.max(most, Number(value) || 0), 0)
}

/** Throws for layers that could not be walked or played in bounded time. */
export const checkUnfolding = (layers: unknown, assets: readonly JsonRecord[]): void => {
  const open = new Set<JsonRecord>()
  let weight = 0
  const count = (added: number, depth: number): void => {
    weight += added
    if (depth > MAX_DEPTH) throw new Error('Lottie layers are nested too deeply')
    if (weight > MAX_UNFOLDED_WEIGHT) throw new Error('Lottie animation has too many layers')
  }
  const walkShapes = (shapes: unknown, depth: number): void => {
    const weightBefore = weight
    for (const shape of recordsOf(shapes)) {
      // A repeater copies all that stands before it.
      count((weight - weightBefore + 1) * Math.max(0, mostCopiesOf(shape) - 1) + 1, depth)
      walkShapes(shape.it, depth + 1)
    }
  }
  const walkLayers = (list: unknown, depth: number): void => {
    for (const layer of recordsOf(list)) {
      count(LAYER_WEIGHT, depth)
      walkShapes(layer.shapes, depth + 1)
      walkLayers(layer.layers, depth + 1)
      const asset = precompositionOf(layer, assets)
      if (!asset) continue
      if (open.has(asset)) throw new Error(`Lottie precomposition ${asset.id} refers to itself`)
      open.add(asset)
      walkLayers(asset.layers, depth + 1)
      open.delete(asset)
    }
  }
  walkLayers(layers, 0)
}

/** Assets that no layer uses count too: the player and the property list both visit them. */
export const checkLottieStructure = (document: unknown): void => {
  const assets = recordsOf(fieldOf(document, 'assets'))
  const layers = recordsOf(fieldOf(document, 'layers'))
  const used = new Set<unknown>()
  const markUsed = (list: unknown): void => {
    for (const layer of recordsOf(list)) {
      const asset = precompositionOf(layer, assets)
      if (!asset || used.has(asset)) continue
      used.add(asset)
      markUsed(asset.layers)
    }
  }
  checkUnfolding(layers, assets)
  markUsed(layers)
  const unused = assets.filter((asset) => !used.has(asset))
  checkUnfolding(
    unused.flatMap((asset) => recordsOf(asset.layers)),
    assets,
  )
}
