/*
 * Works out which overrides make an animation look as it was saved. The saved values are laid over
 * the animation's own properties, and what differs from the original becomes an override. Given a
 * palette, colours that match a slot are bound to it, and such a binding replaces the plain
 * override of the same target. Problems found on the way are collected in one list, except for the
 * errors that are thrown.
 */
import { deepEqual, type LottieOverride } from '@kavrix/editor-document'
import {
  auditLottieSource,
  type LottieIssue,
  LottieLayerTree,
  type LottieProperty,
  matchPaletteSlots,
  type PaletteBinding,
  paletteBindingsFromMatches,
  savedLottiePropertyShape,
} from '@kavrix/engine/lottie-document'

import { isRecord, listOf, recordOrEmpty } from '../saved-values.ts'
import { overrideOf } from './property-override.ts'
import { isSocialIconProperty } from './social-icons.ts'

const SAVED_PROPERTIES = { kind: 'list', element: savedLottiePropertyShape } as const
const NO_STOPS = { colorStops: [], colorValues: [], alphaStops: [], alphaValues: [] }

export type LottiePropertiesResult = {
  /** The animation's editable properties, with the saved values in them. */
  properties: LottieProperty[]
  overrides: LottieOverride[]
  bindings: PaletteBinding[]
  issues: LottieIssue[]
}

/**
 * The overrides that give an animation its saved values and bind its colours to the slots of the
 * palette it was drawn with. Throws on a saved colour that is none, and on an endless animation.
 */
export function applyLottieProperties(
  animation: unknown,
  saved: unknown = [],
  authoringPalette?: ReadonlyMap<number, string>,
  icon?: string,
): LottiePropertiesResult {
  const own = LottieLayerTree.generatePropertiesFromLottie(animation).properties
  // The saved list is audited under the name `properties`, so a bad value in its first entry is
  // reported at `properties[0].value`.
  const issues = [
    ...auditLottieSource(animation),
    ...auditLottieSource(saved, SAVED_PROPERTIES, 'properties'),
  ]
  const properties = withSavedValues(own, listOf(saved), issues, (property) =>
    isSocialIconProperty(animation, property, icon),
  )
  // Comparing by index relies on `withSavedValues` keeping the animation's own properties first
  // and in order. Properties of a swapped icon lie past the end of `own`, find nothing to compare
  // with and so count as changed.
  const changed = properties.flatMap((property, index) =>
    deepEqual(property.value, own[index]?.value) ? [] : (overrideOf(property) ?? []),
  )

  // Matching looks at the saved values: a fill drawn red but saved blue follows the blue slot.
  const matches = authoringPalette && matchPaletteSlots(properties, authoringPalette)
  const bindings = matches?.bindings ?? []
  const bound = paletteBindingsFromMatches(properties, bindings)
  const boundKeys = new Set(bound.map(({ kind, path }) => keyOf(kind, path)))
  // Whatever follows the animation's own properties came from a swapped icon. Its layer is not in
  // the animation, so its override is marked as having an optional target.
  const optionalPaths = new Set(properties.slice(own.length).map(({ path }) => path))
  const overrides = [
    ...changed.filter(({ kind, path }) => !boundKeys.has(keyOf(kind, path))),
    ...bound,
  ]
  return {
    properties,
    overrides: overrides.map((override) =>
      optionalPaths.has(override.path) ? { ...override, optionalTarget: true } : override,
    ),
    bindings,
    issues: [...issues, ...(matches?.issues ?? [])],
  }
}

/**
 * Used with property types such as `fill-color` and with override kinds such as `fill`; keys of
 * the two sorts do not match each other.
 */
function keyOf(kind: string, path: string): string {
  return `${kind}:${path}`
}

/** The animation's own properties in their order, then the saved ones of a swapped icon. */
function withSavedValues(
  own: readonly LottieProperty[],
  saved: readonly unknown[],
  issues: LottieIssue[],
  isOfSwappedIcon: (property: LottieProperty) => boolean,
): LottieProperty[] {
  const byKey = new Map(own.map((property) => [keyOf(property.type, property.path), property]))
  for (const property of saved.filter(isSavedProperty)) {
    const { type, path } = property
    // Checked before the empty values, so an image replacement is reported even when its value is
    // null.
    if (type === 'image') {
      const message = 'Lottie image replacement is SDK-only authoring'
      issues.push({ code: 'sdk-only-lottie-image-replacement', path, message })
      continue
    }
    if (property.value === undefined || property.value === null) continue
    const listed =
      byKey.get(keyOf(type, path)) ?? (isOfSwappedIcon(property) ? property : undefined)
    if (!listed) {
      const message = 'Saved property is not present in the animation'
      issues.push({ code: 'lottie-property-path', path, message })
      continue
    }
    // Each list of a saved gradient may be missing.
    const value = isRecord(property.value) ? { ...NO_STOPS, ...property.value } : property.value
    // Setting a known key keeps its place in the map and a new key goes to the end, the order that
    // `applyLottieProperties` counts on. If a property was saved twice, the later value wins.
    byKey.set(keyOf(type, path), { ...listed, value: structuredClone(value) })
  }
  return [...byKey.values()]
}

function isSavedProperty(value: unknown): value is LottieProperty {
  // Unsound entries are dropped silently here, because the audit in `applyLottieProperties`
  // already reports them.
  const isSound = auditLottieSource(value, savedLottiePropertyShape).length === 0
  return isSound && typeof recordOrEmpty(value).path === 'string'
}
