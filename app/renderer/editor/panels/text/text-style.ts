/*
 * Reads the style of a text clip for the controls and builds the edits that change it. A clip has
 * a style for the whole text and may have runs of letters with styles of their own;
 * `textStyleValue` folds these into one shared value or reports them as mixed. The fill and font
 * readers build on that result. Changes go back through `setTextStyleEdit`, which also decides
 * which letters they reach.
 */
import {
  type Color,
  type Composition,
  deepEqual,
  type FieldsOf,
  isSolidColor,
  type Paint,
  type ProjectEdit,
  resolvePaletteColor,
  setTextStyle,
  type TextClip,
  type TextRunStyle,
  type TextStyle,
} from '@kavrix/editor-document'

import { textEditingSelection } from '../../canvas/text-editor/index.ts'
import { editOf, type EditorHost, singleSelectedItem } from '../../host/index.ts'
import { type BoxFields, firstFamilyOf, withBox } from '../lettering/index.ts'

export const transparentColour = '#00000000'

export type TextStyleValues = FieldsOf<TextStyle>

type RunProperty = Exclude<keyof TextRunStyle, 'backgrounds'>

type StyleValue<Value> = { mixed: true; value?: undefined } | { mixed: false; value: Value }

type TextFill =
  | { kind: 'mixed' }
  | { kind: 'solid'; color: string }
  | { kind: 'gradient'; from: string; to: string; angle: number }

export function selectedTextItem(host: EditorHost): TextClip | undefined {
  const item = singleSelectedItem(host)?.item
  return item?.kind === 'text' ? item : undefined
}

export function themeColour({ palette }: Composition, colour: Color): string {
  return resolvePaletteColor(colour, palette?.slots)
}

/** A run draws only the effects that it names; all else it takes from the whole text. */
const RUN_EFFECTS: ReadonlySet<RunProperty> = new Set(['stroke', 'shadow', 'glow'])

/**
 * Each run falls back to the whole text's value, except for effects. With a size of 120 on the
 * text and runs of 90 and none, the values are 90 and 120, so the result is mixed. A glow on the
 * whole text alone reads as undefined once there are runs, because they do not take it over.
 */
export function textStyleValue<Property extends RunProperty>(
  { text }: TextClip,
  property: Property,
): StyleValue<Pick<TextRunStyle, RunProperty>[Property]> {
  const inherited = RUN_EFFECTS.has(property) ? undefined : text.style[property]
  const styles: Pick<TextRunStyle, RunProperty>[] =
    text.runs.length > 0
      ? text.runs.map(({ style }) => ({ [property]: style[property] ?? inherited }))
      : [text.style]
  const value = styles[0]![property]
  // Strokes, shadows and gradients are objects, so they are compared by content.
  const isShared = styles.every((style) => deepEqual(style[property], value))
  return isShared ? { mixed: false, value } : { mixed: true }
}

export function textFontFamily(text: TextClip): string {
  return firstFamilyOf(textStyleValue(text, 'fontFamily').value)
}

export function textFill(project: Composition, text: TextClip): TextFill {
  const { mixed, value: fill = '#ffffff' } = textStyleValue(text, 'fill')
  // This must come before the solid case: a mixed value is undefined too and would otherwise pass
  // for the default white.
  if (mixed) return { kind: 'mixed' }
  if (isSolidColor(fill)) return { kind: 'solid', color: themeColour(project, fill) }
  // A gradient is reduced to its first and last stops; stops between them are not reported.
  return {
    kind: 'gradient',
    from: themeColour(project, fill.stops[0]!.color),
    to: themeColour(project, fill.stops.at(-1)!.color),
    angle: fill.gradient === 'linear' ? fill.angle : 180,
  }
}

/** `which` is 0 for the first stop; anything else means the last. */
export function setGradientStop(text: TextClip, which: number, color: string): Paint {
  // A mixed fill has no value, so it throws here just as an unset or solid one does.
  const fill = textStyleValue(text, 'fill').value
  if (fill === undefined || isSolidColor(fill)) throw new Error('The text fill is not a gradient')
  const index = which === 0 ? 0 : fill.stops.length - 1
  // Copies the stops and keeps the offset of the changed one. With three stops, a `which` of 1
  // changes index 2 and leaves the middle stop alone.
  return { ...fill, stops: fill.stops.with(index, { ...fill.stops[index]!, color }) }
}

export function linearGradient(from: string, to: string, angle: number): Paint {
  // The index doubles as the offset, which puts `from` at 0 and `to` at 1.
  const stops = [from, to].map((color, offset) => ({ offset, color }))
  return { gradient: 'linear', angle, stops }
}

export function textBackgroundsWithBox({ text }: TextClip, box: BoxFields | undefined) {
  return withBox(text.style.backgrounds, box)
}

/** While letters are selected on the canvas, the style goes to them alone. */
export function setTextStyleEdit({ id }: TextClip, style: TextStyleValues): ProjectEdit {
  // Read when the edit is made, not inside the callback, so the edit keeps the letters that were
  // selected then.
  const range = textEditingSelection.rangeFor(id)
  return editOf((project) => setTextStyle(project, id, { style, range }))
}
