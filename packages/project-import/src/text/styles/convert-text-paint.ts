/*
 * Turns a stored text style into a run, block or partial style that the document's schema accepts.
 * Unknown fields are reported without stopping the work. Fields that the target schema names are
 * copied first, then the effects, size, weight, fill and backgrounds are written over or beside
 * them, and `validated` checks the whole last. An error in the fill, an effect or the box reaches
 * the caller, while one in a drawn background is reported and costs only that background.
 */
import { ActiveTextStyle, TextRunStyle, TextStyle } from '@kavrix/editor-document'
import {
  exactQuotient,
  fontSizeValue,
  normalizeTextColor,
  PASSTHROUGH_TEXT_FIELDS,
  TEXT_STYLE_GROUPS,
} from '@kavrix/engine/catalogue'

import { errorMessageOf, type ReportIssue } from '../../issues/index.ts'
import { listOf, recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { fieldsOutside } from '../stored-fields.ts'
import { validated } from '../validated.ts'
import { backgroundPaintOf, fillGradientOf } from './gradients.ts'
import type { Around, TextPaintOptions } from './paint-options.ts'
import { convertTextBackground } from './text-background.ts'
import { convertActiveCaptionEffects } from './text-effects.ts'

const FILL_GRADIENT_FIELDS = ['Stops', 'Type', 'Angle', 'Shape', 'Focus'].map(
  (suffix) => `fillGradient${suffix}`,
)
const BACKGROUND_FIELDS = [
  'backgroundColor',
  'backgroundGradient',
  'backgroundOpacity',
  'borderRadius',
  'boxPadding',
  'background',
]
/**
 * Listed so that they are not reported as unknown. One of them reaches the result only if the
 * target schema has a field of that name.
 */
const CLIP_GEOMETRY_FIELDS = [
  'crop',
  'zoom',
  'alpha',
  'scale',
  'width',
  'height',
  'clipId',
  'position',
  'rotation',
  'zIndex',
  'cropOffset',
  'cornerRadius',
  'relativeCornerRadius',
  'mediaDataId',
]
/**
 * Decides only what is reported, not what is kept: `backgroundColor`, for one, is known here but
 * ends up inside `backgrounds`.
 */
const STYLE_FIELDS = new Set([
  ...Object.keys(TextStyle.shape),
  ...Object.values(TEXT_STYLE_GROUPS).flat(),
  ...FILL_GRADIENT_FIELDS,
  ...BACKGROUND_FIELDS,
  ...PASSTHROUGH_TEXT_FIELDS,
  ...CLIP_GEOMETRY_FIELDS,
])

/**
 * A stored text style as the style of a run, a block or, with `partial`, a spoken word or line.
 * Throws when one of its own colours cannot be read or the result is no such style.
 */
export function convertTextPaint(
  style: unknown,
  runStyle: true,
  report: ReportIssue,
  options?: TextPaintOptions,
): TextRunStyle
export function convertTextPaint(
  style: unknown,
  runStyle: false,
  report: ReportIssue,
  options?: TextPaintOptions,
): ActiveTextStyle
export function convertTextPaint(
  stored: unknown,
  runStyle: boolean,
  report: ReportIssue,
  options: TextPaintOptions = {},
): ActiveTextStyle {
  const style = recordOrEmpty(stored)
  for (const field of fieldsOutside(STYLE_FIELDS, style)) {
    const message = `Unrecognized text style field ${field}`
    report({ code: 'unknown-text-field', path: field, message, details: { field } })
  }
  // `partial` counts only when `runStyle` is false; a run is read as TextRunStyle either way.
  const target = runStyle ? TextRunStyle : options.partial ? ActiveTextStyle : TextStyle
  const converted: SavedRecord = {}
  for (const field of Object.keys(target.shape)) {
    // Group names are skipped because the stored value has another form: a stored `stroke` is a
    // bare colour, where the result needs an object with colour and width.
    const isCopied = style[field] !== undefined && !Object.hasOwn(TEXT_STYLE_GROUPS, field)
    if (isCopied) converted[field] = style[field]
  }
  // The third argument allows wrapping, so a run never gets a `wrap` group.
  Object.assign(converted, convertActiveCaptionEffects(style, options, !runStyle, report))

  const { fill, fontSize, fontWeight } = style
  if (fontSize !== undefined) converted.fontSize = fontSizeValue(fontSize)
  // Only a numeric weight is rounded; a weight of another type stays as it was copied and is left
  // to the schema.
  if (typeof fontWeight === 'number') converted.fontWeight = fontWeightOf(fontWeight)
  if (fill !== undefined) {
    converted.fill = Array.isArray(fill) ? fillGradientOf(fill, style) : normalizeTextColor(fill)
  }
  const backgrounds = [
    ...(runStyle ? [] : textBoxesOf(style, options)),
    ...drawnBackgroundsOf(style, runStyle, options, report),
  ]
  if (backgrounds.length > 0) converted.backgrounds = backgrounds
  return validated<ActiveTextStyle>(target, converted)
}

/** Hosted fonts come in hundreds. */
function fontWeightOf(weight: number): string {
  // Rounding comes before the limits: 450 gives 500, 40 gives 0 and then 100, and 950 gives 1000
  // and then 900.
  return String(Math.min(900, Math.max(100, Math.round(weight / 100) * 100)))
}

/** The style's one box, when it has a paint, a padding or a radius. */
function textBoxesOf(style: SavedRecord, options: TextPaintOptions): SavedRecord[] {
  // Box lengths are stored in pixels but kept in ems, so 12 pixels at a font size of 48 become
  // 0.25. The style's own size goes before the one from the options.
  const fontSize = fontSizeValue(style.fontSize ?? options.fontSize)
  const inEm = (pixels: unknown) => exactQuotient(Number(pixels), fontSize)
  const edges = listOf(style.boxPadding)
  // Padding of nothing but zeros counts as none. Once one edge is set, all are converted, so that
  // zeros keep their place in the list.
  const padding = edges.some(Boolean) ? edges.map(inEm) : undefined
  const radius = style.borderRadius ? inEm(style.borderRadius) : undefined
  const fill = backgroundPaintOf(style.backgroundGradient, style.backgroundColor)
  // An opacity alone makes no box.
  if (!fill && !padding && !radius) return []
  const look = { kind: 'box', fill, opacity: style.backgroundOpacity, radius, padding }
  return [{ around: options.around ?? 'block', look }]
}

function drawnBackgroundsOf(
  style: SavedRecord,
  runStyle: boolean,
  options: TextPaintOptions,
  report: ReportIssue,
) {
  return listOf(style.background).flatMap((element) => {
    const background = recordOrEmpty(element)
    // A target that is none of the three is refused with the background.
    const around = options.around ?? ((recordOrEmpty(background.box).target ?? 'block') as Around)
    try {
      // Undefined means that the schema refused the background and that this was already reported
      // there, so the catch below sees only thrown errors and nothing is reported twice.
      return convertTextBackground(background, around, runStyle, options, report) ?? []
    } catch (error) {
      report({
        code: 'invalid-text-background',
        path: 'background',
        message: `${errorMessageOf(error)}; background dropped`,
        details: { kind: background.kind },
      })
      return []
    }
  })
}
