/*
 * Links the colours of an animation to the palette slots they were drawn with, and turns those
 * links into overrides. Matching compares lower-case hex text and yields bindings by property
 * path, plus an issue for each matched colour whose place in the palette differs from its key. The
 * bindings and the same properties then go into the second step, which builds one paint per
 * property and keeps unbound gradient stops as they are.
 */
import {
  type LottieOverride,
  type LottiePaint,
  type PaletteSlots,
  rgbaColor,
} from '@kavrix/editor-document'

import { colourChannelsToHex } from './colour-values.ts'
import { isNumberList } from './loose-json.ts'
import type { LottieIssue } from './lottie-issue.ts'
import {
  isLottieGradient,
  type LottieGradient,
  type LottieProperty,
  type LottiePropertyType,
} from './lottie-property.ts'

/** `position` is the index of a gradient's colour stop. */
export type PaletteBinding = {
  path: string
  type: LottiePropertyType
  slot: number
  position?: number
}

type Match = Omit<PaletteBinding, 'slot'>

/**
 * Filters out everything that `colourChannelsToHex` would throw on, so an unusable value just
 * finds no match.
 */
const hexOf = (value: unknown): string | undefined =>
  isNumberList(value) && [3, 4].includes(value.length) && !value.some(Number.isNaN)
    ? colourChannelsToHex(value)
    : undefined

/**
 * A solid property gives one candidate and a gradient one for each colour stop; texts and widths
 * give none.
 */
const coloursOf = ({
  path,
  type,
  value,
}: LottieProperty): { channels: unknown; match: Match }[] => {
  if (type === 'fill-color' || type === 'stroke-color')
    return [{ channels: value, match: { path, type } }]
  if (!type.startsWith('gradient-') || !isLottieGradient(value)) return []
  return value.colorValues.map((channels, position) => ({
    channels,
    match: { path, type, position },
  }))
}

/** Finds the colours of an animation in the palette it was drawn with, given in stored order. */
export const matchPaletteSlots = (
  properties: readonly LottieProperty[],
  authoringPalette: ReadonlyMap<number, string>,
): { bindings: PaletteBinding[]; issues: LottieIssue[] } => {
  // Both lists follow the map's insertion order, so the same index refers to the same palette
  // entry.
  const slots = [...authoringPalette.keys()]
  const colours = [...authoringPalette.values()].map((colour) => colour.toLowerCase())
  // Groups by one-based palette position. A colour that is not found gives -1 + 1 = 0, the same
  // group as an unusable one, and that group is then removed. If the palette holds a colour twice,
  // its first place counts.
  const byPosition = Map.groupBy(properties.flatMap(coloursOf), ({ channels }) => {
    const hex = hexOf(channels)
    return hex === undefined ? 0 : colours.indexOf(hex) + 1
  })
  byPosition.delete(0)
  const bindings: PaletteBinding[] = []
  const issues: LottieIssue[] = []
  for (const [position, found] of byPosition) {
    const slot = slots[position - 1]!
    // With the keys 1 and 3, the second colour has position 2 but slot 3, so it is reported and
    // left unbound. One issue stands for all uses of that colour.
    if (slot === position) {
      for (const { match } of found) bindings.push({ ...match, slot })
    } else {
      issues.push({
        code: 'palette-position-slot-mismatch',
        path: String(slot),
        message: `Main binds list position ${position} as slot; serialized key is ${slot}`,
      })
    }
  }
  return { bindings, issues }
}

const gradientPaintOf = (gradient: LottieGradient, bindings: PaletteBinding[]): LottiePaint => ({
  stops: gradient.colorStops.map((offset, index) => {
    // A stop without a binding keeps its stored colour, so a gradient can be partly bound.
    const bound = bindings.find(({ position }) => position === index)
    return {
      offset,
      color: bound ? { slot: bound.slot } : rgbaColor(gradient.colorValues[index] ?? []),
    }
  }),
  ...(gradient.alphaStops.length > 0 && {
    opacityStops: gradient.alphaStops.map((offset, index) => ({
      offset,
      alpha: gradient.alphaValues[index] ?? 1,
    })),
  }),
})

export const paletteBindingsFromMatches = (
  properties: readonly LottieProperty[],
  bindings: readonly PaletteBinding[],
): LottieOverride[] => {
  const byPath = Map.groupBy(bindings, ({ path }) => path)
  // A repeated path keeps its last index, since later pairs overwrite earlier ones in a map.
  const lastIndexes = new Map(bindings.map(({ path }, index) => [path, index]))
  const overrides = properties.flatMap(({ path, type, value }): LottieOverride[] => {
    // Path and type must both agree for a binding to apply.
    const own = byPath.get(path)?.filter((binding) => binding.type === type) ?? []
    if (!own[0]) return []
    const paint = isLottieGradient(value) ? gradientPaintOf(value, own) : { slot: own[0].slot }
    return [{ kind: type.includes('stroke') ? 'stroke' : 'fill', path, paint }]
  })
  // The result follows the order of the bindings, not of the properties. The lookups cannot fail,
  // as every override here came from a binding with its path.
  return overrides.sort((a, b) => lastIndexes.get(a.path)! - lastIndexes.get(b.path)!)
}

/** The first slot that holds a colour, whatever its case. */
export const paletteSlotOfColor = (
  color: string,
  slots: PaletteSlots | ReadonlyMap<number, string>,
): { slot: number } | undefined => {
  // Keys of a plain object arrive as strings, which is why the slot goes through `Number` below.
  const entries: [string | number, string][] =
    slots instanceof Map ? [...slots] : Object.entries(slots)
  const found = entries.find(([, held]) => held.toLowerCase() === color.toLowerCase())
  return found && { slot: Number(found[0]) }
}
