/*
 * Lists the editable texts, colours, gradients and stroke widths of a document, each with an id
 * and a path leading to its value. A generator walks the layers and steps into precompositions,
 * recording the assets it enters in a shared set. Text layers are then read directly and shape
 * layers through a recursive walk of their groups. The checks on structure and unfolding must come
 * before the walk, which has no guard of its own. Assets that the main walk did not enter are
 * listed afterwards, and the first property with an id wins.
 */
import { lottieColorValues, lottieGradientValues, type LottieValueEntry } from './colour-values.ts'
import { fieldOf, isNumberList, type JsonRecord, recordsOf, textOf } from './loose-json.ts'
import {
  LOTTIE_PRECOMPOSITION_LAYER,
  LOTTIE_SHAPE_LAYER,
  LOTTIE_TEXT_LAYER,
  type LottieProperty,
  type LottiePropertyList,
  type LottiePropertyType,
  type LottiePropertyValue,
} from './lottie-property.ts'
import { checkLottieStructure, checkUnfolding, precompositionOf } from './precompositions.ts'

const GROUP = 'default'

/** A layer's part of the paths of its properties. */
export const layerNameOf = ({ nm }: { nm?: unknown }): string => textOf(nm, 'Layer')

/**
 * Different paths can give the same slug: "A/B" and "a b" both become "a-b".
 */
const slugOf = (path: string): string => path.toLowerCase().replace(/[/\s]+/g, '-')

/**
 * Yields a layer before its contents. It would never end on an asset that refers to itself, so
 * callers check the document first. `visited` fills up while the generator runs and is complete
 * only once it is exhausted.
 */
function* walkLayers(
  layers: unknown,
  parentPath: string,
  assets: readonly JsonRecord[],
  visited: Set<string>,
): Generator<{ layer: JsonRecord; path: string }> {
  for (const layer of recordsOf(layers)) {
    const name = layerNameOf(layer)
    const path = parentPath ? `${parentPath}/${name}` : name
    yield { layer, path }
    const asset = precompositionOf(layer, assets)
    if (asset) {
      visited.add(String(asset.id))
      yield* walkLayers(asset.layers, path, assets, visited)
    }
    // A layer may also carry layers of its own; they go under the same path as those of its asset.
    yield* walkLayers(layer.layers, path, assets, visited)
  }
}

const textPropertiesOf = (layer: JsonRecord, path: string): LottieProperty[] => {
  const keyframes = fieldOf(layer, 't', 'd', 'k')
  if (!Array.isArray(keyframes)) return []
  const name = textOf(layer.nm, 'Text Layer')
  const slug = slugOf(path)
  // The first keyframe gets no number. The second has index 1 and gives an id ending in
  // `-fill-color-1` but a label ending in "Color 2".
  const colours = keyframes.flatMap((keyframe, index): LottieProperty[] => {
    const channels = fieldOf(keyframe, 's', 'fc')
    if (!isNumberList(channels)) return []
    return [
      {
        id: `${slug}-fill-color${index > 0 ? `-${index}` : ''}`,
        type: 'fill-color',
        label: `${name} Color${index > 0 ? ` ${index + 1}` : ''}`,
        path: `${path}/t/d/k/${index}/s/fc`,
        group: GROUP,
        value: [...channels],
      },
    ]
  })
  // Only the first keyframe's text is offered. If it is missing the value is an empty string, and
  // the property is still listed.
  const value = textOf(fieldOf(keyframes[0], 's', 't'))
  return [
    { id: `${slug}-text`, type: 'text', label: `${name} Text`, path, group: GROUP, value },
    ...colours,
  ]
}

const shapePropertiesOf = (shape: JsonRecord, name: string, path: string): LottieProperty[] => {
  // Turns value entries into properties. Keyframe suffixes go onto both id and path, so `c/k` with
  // `/0/s` becomes `c/k/0/s`.
  const listed = (
    entries: LottieValueEntry<LottiePropertyValue | undefined>[],
    {
      type,
      id = type,
      label,
      keys,
    }: { type: LottiePropertyType; id?: string; label: string; keys: string },
  ): LottieProperty[] =>
    entries.map(({ idSuffix, pathSuffix, value }) => ({
      id: `${slugOf(path)}-${id}${idSuffix}`,
      type,
      label: `${name} ${label}`,
      path: `${path}/${keys}${pathSuffix}`,
      group: GROUP,
      ...(value !== undefined && { value }),
    }))
  switch (shape.ty) {
    case 'fl':
      return listed(lottieColorValues(shape), { type: 'fill-color', label: 'Fill', keys: 'c/k' })
    case 'st': {
      // The width is listed without a value, as the undefined here makes `listed` leave the field
      // out.
      const widths = shape.w ? [{ idSuffix: '', pathSuffix: '', value: undefined }] : []
      return [
        ...listed(lottieColorValues(shape), {
          type: 'stroke-color',
          label: 'Stroke Color',
          keys: 'c/k',
        }),
        ...listed(widths, { type: 'stroke-width', label: 'Stroke Width', keys: 'w/k' }),
      ]
    }
    // Both gradient kinds share one id stem, so only `type` tells a fill from a stroke.
    case 'gf':
    case 'gs':
      return listed(lottieGradientValues(shape), {
        type: shape.ty === 'gf' ? 'gradient-fill-color' : 'gradient-stroke-color',
        id: 'gradient-color',
        label: 'Gradient',
        keys: 'g/k/k',
      })
    default:
      return []
  }
}

/**
 * Appends to `out` in document order, a group before its items. Every level adds its name to the
 * path, with "Shape" for unnamed ones.
 */
const traverseShapes = (shapes: unknown, parentPath: string, out: LottieProperty[]): void => {
  for (const shape of recordsOf(shapes)) {
    const name = textOf(shape.nm, 'Shape')
    const path = `${parentPath}/${name}`
    out.push(...shapePropertiesOf(shape, name, path))
    traverseShapes(shape.it, path, out)
  }
}

const traverseLayers = (
  layers: unknown,
  parentPath = '',
  out: LottieProperty[] = [],
  assets: unknown = [],
  visited = new Set<string>(),
): LottieProperty[] => {
  const assetList = recordsOf(assets)
  // Must precede the walk, because even a document without loops can double at every level.
  checkUnfolding(layers, assetList)
  for (const { layer, path } of walkLayers(layers, parentPath, assetList, visited)) {
    if (layer.ty === LOTTIE_TEXT_LAYER) out.push(...textPropertiesOf(layer, path))
    if (layer.ty === LOTTIE_SHAPE_LAYER) traverseShapes(layer.shapes, path, out)
  }
  return out
}

/** Throws for a document that refers to itself or unfolds without bound. */
const generatePropertiesFromLottie = (document: unknown): LottiePropertyList => {
  checkLottieStructure(document)
  const assets = recordsOf(fieldOf(document, 'assets'))
  const visited = new Set<string>()
  const found = traverseLayers(fieldOf(document, 'layers'), '', [], assets, visited)
  for (const asset of assets) {
    // The set keeps growing in this loop: an asset entered through an earlier unused asset is
    // skipped when its own turn comes. Assets without an id are skipped as well.
    if (!asset.id || visited.has(String(asset.id))) continue
    traverseLayers(asset.layers, textOf(asset.nm, 'Asset'), found, assets, visited)
  }
  const byId = new Map<string, LottieProperty>()
  // Keeps the first property of each id, so the second of two equally named layers with the same
  // fill is dropped.
  for (const property of found) if (!byId.has(property.id)) byId.set(property.id, property)
  return {
    version: 3,
    groups: [{ id: GROUP, label: 'Main Properties' }],
    properties: [...byId.values()],
  }
}

const generatePropertiesJson = (document: unknown): string =>
  JSON.stringify(generatePropertiesFromLottie(document), null, 2)

// Packages without the page's types import this file, so it names the little it needs of the page.
type Page = {
  document: { createElement(tag: 'a'): { href: string; download: string; click(): void } }
}

const downloadPropertiesJson = (text: string, fileName = 'properties.json'): void => {
  const link = (globalThis as unknown as Page).document.createElement('a')
  link.href = URL.createObjectURL(new Blob([text], { type: 'application/json' }))
  link.download = fileName
  link.click()
  // Frees the blob, which the page would otherwise hold for as long as it lives.
  URL.revokeObjectURL(link.href)
}

/** From the path of every icon layer to the asset it shows. */
const extractRefIds = (document: unknown): Map<string, string> => {
  checkLottieStructure(document)
  const assets = recordsOf(fieldOf(document, 'assets'))
  const icons = new Map<string, string>()
  // The set of visited assets is of no use here, so a new one is thrown away.
  for (const { layer, path } of walkLayers(fieldOf(document, 'layers'), '', assets, new Set())) {
    const reference = layer.ty === LOTTIE_PRECOMPOSITION_LAYER ? textOf(layer.refId) : ''
    // An icon is recognised by its reference alone: "Icon_1" counts. If two layers share a path,
    // the later reference replaces the earlier.
    if (reference.toLowerCase().includes('icon')) icons.set(path, reference)
  }
  return icons
}

/** The editable properties of a document. */
export const LottieLayerTree = {
  generatePropertiesFromLottie,
  traverseLayers,
  traverseShapes,
  generatePropertiesJson,
  downloadPropertiesJson,
  extractRefIds,
}
