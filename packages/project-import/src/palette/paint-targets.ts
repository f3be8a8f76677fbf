import {
  type Backdrop,
  isSolidColor,
  type TextRunStyle,
  type TextStyle,
} from '@kavrix/editor-document'
import { expandHexColor } from '@kavrix/engine/catalogue'

import { isRecord, listOf, recordOrEmpty } from '../saved-values.ts'

/** A saved colour that equals the colour of a slot. */
export type SlotMatch = { sourcePath: string; slot: number; color: string }

/** Writes a slot reference into the paint that draws a saved colour. */
export type PaintTarget = () => void

/** For a colour that has its place in the document and must stay as it is. */
export const LEFT_ALONE: PaintTarget = () => undefined

type ConvertedStyle = TextStyle | TextRunStyle

/** The targets of a colour of a saved scene background that stands at the base path. */
export function backdropPaintTargets(
  saved: unknown,
  backdrop: Backdrop | undefined,
  basePath: string,
  { sourcePath, slot }: SlotMatch,
): PaintTarget[] {
  if (!isRecord(saved) || !sourcePath.startsWith(`${basePath}.`)) return []
  const [field, index] = stepsOf(sourcePath.slice(basePath.length))
  if (backdrop?.kind === 'lottie' && saved.kind === 'motion') {
    return ownedPaletteTargets(saved.palette, backdrop, sourcePath)
  }
  if (backdrop?.kind !== 'paint') return []
  const { paint } = backdrop
  if (isSolidColor(paint)) return field === 'color' ? [() => (backdrop.paint = { slot })] : []
  const stop = field === 'stops' ? paint.stops[Number(index)] : undefined
  return stop ? [() => (stop.color = { slot })] : []
}

/** The entries of an animated backdrop's own palette are colours, and never refer to a slot. */
export function ownedPaletteTargets(
  savedPalette: unknown,
  backdrop: Backdrop | undefined,
  sourcePath: string,
): PaintTarget[] {
  const pair = listOf(recordOrEmpty(savedPalette).colors)[Number(stepsOf(sourcePath).at(-2))]
  const [slot] = listOf(pair)
  return backdrop?.kind === 'lottie' && backdrop.palette?.slots[Number(slot)] ? [LEFT_ALONE] : []
}

/**
 * The place in a converted style of the colour at a key path of the saved one. Where another saved
 * value won that place (a later run, a base style, a gradient), the winner is left alone.
 * `writableStyle` gives the style to change when `style` is shared with others.
 */
export function textStyleColorTarget(
  style: ConvertedStyle | undefined,
  keyPath: string,
  { slot, color }: SlotMatch,
  writableStyle: () => unknown = () => style,
): PaintTarget | undefined {
  if (!style) return undefined
  const steps = convertedStepsOf(style, stepsOf(keyPath))
  const current = valueAt(style, steps)
  if (current === undefined) return undefined
  if (typeof current !== 'string' || expandHexColor(current) !== expandHexColor(color)) {
    return LEFT_ALONE
  }
  return () =>
    Object.assign(valueAt(writableStyle(), steps.slice(0, -1))!, { [steps.at(-1)!]: { slot } })
}

function stepsOf(path: string): string[] {
  return path.split(/[.[\]]/).filter((step) => step !== '')
}

function valueAt(root: unknown, steps: readonly string[]): unknown {
  return steps.reduce<unknown>(
    (value, step) => (typeof value === 'object' && value ? Reflect.get(value, step) : undefined),
    root,
  )
}

function convertedStepsOf({ backgrounds = [] }: ConvertedStyle, steps: string[]): string[] {
  const [key, ...below] = steps
  const lookAt = (index: number) => ['backgrounds', String(index), 'look']
  const kinds = backgrounds.map(({ look }) => look.kind)
  switch (key) {
    case 'fill':
      return below.length > 0 ? ['fill', 'stops', ...below, 'color'] : steps
    case 'backgroundColor':
    case 'backgroundGradient':
      return [...lookAt(kinds.indexOf('box')), 'fill', ...below]
    case 'background': {
      const [index, part, ...inPart] = below
      const look = lookAt(Number(index) + (kinds[0] === 'box' ? 1 : 0))
      // A look's fill is the colour or the gradient itself.
      return [...look, part!, ...(part === 'fill' ? inPart.slice(1) : inPart)]
    }
    case 'stroke':
      return ['stroke', 'color']
    case 'dropShadowColor':
      return ['shadow', 'color']
    case 'glowColor':
      return ['glow', 'color']
    default:
      return steps
  }
}
