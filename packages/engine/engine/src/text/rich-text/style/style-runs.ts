import type { RichTextStyleOptions } from './rich-text-style.ts'

const EFFECT_KEYS = [
  'stroke',
  'strokeThickness',
  'dropShadow',
  'dropShadowColor',
  'dropShadowAlpha',
  'dropShadowAngle',
  'dropShadowBlur',
  'dropShadowDistance',
  'glow',
  'glowColor',
  'glowRadius',
  'glowStrength',
  'glowBlend',
  'dropShadowStrength',
  'background',
] as const

const RUN_STYLE_KEYS = [
  'fill',
  'fontSize',
  'fontFamily',
  'fontWeight',
  'fontStyle',
  'textDecoration',
  'letterSpacing',
  ...EFFECT_KEYS,
] as const

/** A colour list means nothing without these, so a run brings them along with its own fill. */
const GRADIENT_KEYS = [
  'fillGradientStops',
  'fillGradientShape',
  'fillGradientAngle',
  'fillGradientFocus',
] as const

/** Half-open, in UTF-16 code units. What its style leaves out comes from the block. */
export type StyleRun = { start: number; end: number; style: RichTextStyleOptions }

/** Values that win over those of every run. */
export type EffectOverrides = Pick<RichTextStyleOptions, (typeof EFFECT_KEYS)[number]>

export function pickRunStyle(style: RichTextStyleOptions): RichTextStyleOptions {
  return pickDefined(style, RUN_STYLE_KEYS)
}

/** All that a run lays over its block. */
export function runValuesOf(
  run: RichTextStyleOptions,
  overrides: EffectOverrides = {},
): RichTextStyleOptions {
  return {
    ...pickRunStyle(run),
    ...pickDefined(run, GRADIENT_KEYS),
    ...pickDefined(overrides, EFFECT_KEYS),
  }
}

export function styleRecordsEqual(a: object, b: object): boolean {
  const keys = new Set([...Object.keys(a), ...Object.keys(b)])
  return [...keys].every((key) => styleValuesEqual(Reflect.get(a, key), Reflect.get(b, key)))
}

function styleValuesEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((entry, index) => styleValuesEqual(entry, b[index]))
  }
  return isRecord(a) && isRecord(b) && styleRecordsEqual(a, b)
}

function isRecord(value: unknown): value is object {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function pickDefined(
  style: RichTextStyleOptions,
  keys: readonly (keyof RichTextStyleOptions)[],
): RichTextStyleOptions {
  return Object.fromEntries(
    keys.filter((key) => style[key] !== undefined).map((key) => [key, style[key]]),
  )
}
