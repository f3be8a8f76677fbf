/*
 * Exchanges the icon inside a Lottie animation and fits a clip's overrides to the result.
 * `withIcon` comes first, since `overridesAfterSwap` compares the overrides with the properties of
 * the animation it returns. Neither changes what it is given.
 */
import {
  type LottieClip,
  type LottieOverride,
  type LottiePaint,
  rgbaColor,
} from '@kavrix/editor-document'
import {
  fieldOf,
  LottieLayerTree,
  type LottieProperty,
  recordsOf,
} from '@kavrix/engine/lottie-document'

import { iconAssetOf } from '../lottie-edit-targets.ts'

/**
 * Plain and gradient colours share a kind. An override survives the swap only if its kind appears
 * here.
 */
const lottieOverrideKinds: Partial<Record<LottieProperty['type'], LottieOverride['kind']>> = {
  text: 'text',
  'fill-color': 'fill',
  'gradient-fill-color': 'fill',
  'stroke-color': 'stroke',
  'gradient-stroke-color': 'stroke',
  'stroke-width': 'strokeWidth',
}

const propertiesOf = (data: unknown) =>
  LottieLayerTree.generatePropertiesFromLottie(data).properties

const isIconFill = ({ type, path }: LottieProperty) =>
  type === 'fill-color' && path.includes('icon_')

/** A copy of the animation that draws the other icon. */
export function withIcon(data: object, icon: unknown): object {
  const copy = structuredClone(data)
  const asset = iconAssetOf(copy)
  const layers = recordsOf(fieldOf(icon, 'assets'))[0]?.layers
  if (!asset || !Array.isArray(layers)) throw new Error('The Lottie or the icon has no icon asset')
  // Only the layers are replaced. The asset keeps its id, so layers that refer to it by that id
  // still find it.
  Object.assign(asset, { layers })
  return copy
}

/** The overrides that still find their target, and the old icon's colour for the new one. */
export function overridesAfterSwap(
  { overrides = [] }: Pick<LottieClip, 'overrides'>,
  before: object,
  after: object,
): LottieOverride[] {
  const properties = propertiesOf(after)
  // Fills of the old icon are dropped even if their path exists in the new one, since they would
  // compete with the fills added below.
  const kept = overrides.filter(
    ({ kind, path }) =>
      !(kind === 'fill' && path.includes('icon_')) &&
      properties.some((each) => each.path === path && lottieOverrideKinds[each.type] === kind),
  )
  const paint = iconPaintOf(before, overrides)
  if (paint === undefined) return kept
  const fills = properties.filter(isIconFill)
  // Every fill of the new icon gets the same paint: three fills make three overrides.
  return [...kept, ...fills.map(({ path }) => ({ kind: 'fill' as const, path, paint }))]
}

function iconPaintOf(data: object, overrides: readonly LottieOverride[]): LottiePaint | undefined {
  // The old icon's first fill speaks for all of it. An override on that fill wins over the colour
  // drawn in the animation.
  const fill = propertiesOf(data).find(isIconFill)
  const override = overrides
    .filter((each) => each.kind === 'fill')
    .find(({ path }) => path === fill?.path)
  return override?.paint ?? (Array.isArray(fill?.value) ? rgbaColor(fill.value) : undefined)
}
