/*
 * Describes stored text styling, from gradients and enums up to complete styles. The styles are
 * layered: `runStyleFields` holds what a run of characters can set, `textStyleFields` adds
 * block-level members, and `clipTextStyleFields` adds the clip's scale mode. A member added to the
 * lowest layer therefore appears in all three. Scene, graphic, template and text-clip records
 * import pieces from here, so changes spread beyond text styles.
 */
import {
  boolean,
  each,
  list,
  nonRendering,
  number,
  numbers,
  object,
  oneOf,
  pair,
  quad,
  type StoredFields,
  text,
  union,
} from '../shape.ts'

/**
 * Also used by gradient clips and scene backgrounds, so all of them share one form of stop.
 */
export const gradientStops = list(object({ offset: number, color: text }))

export const gradient = object({ angle: number, stops: gradientStops })

export const fontStyle = oneOf('normal', 'italic', 'oblique')
export const textAlign = oneOf('left', 'center', 'right', 'justify')
export const lineJoin = oneOf('miter', 'round', 'bevel')
export const textDecoration = oneOf('underline', 'line-through', 'overline', 'none')
export const textTransform = oneOf('uppercase', 'lowercase', 'none')

const glowBlend = oneOf('normal', 'screen', 'add')
/**
 * A colour may be stored as text or as a number: `'#ff0000'` and `16711680` both fit.
 */
const colour = union(text, number)

/**
 * The same descriptor serves the `in`, `out` and `loop` phases of a background's animation.
 */
const backgroundPhase = object({
  kind: oneOf('fade', 'scale-pop', 'wipe', 'expand', 'slide', 'rotate', 'draw'),
  ...each(number, 'duration', 'delay', 'amount', 'stagger'),
  ease: text,
  direction: oneOf('ltr', 'rtl', 'ttb', 'btt', 'center', 'mixed'),
})

/**
 * `kind` does not select a separate shape: `marker`, `sketch`, `frame` and the rest are members of
 * one object. A background of kind `marker` that also stores `sketch` still fits, so consumers
 * must look at `kind` themselves.
 */
export const textBackground = object({
  id: text,
  kind: oneOf('shape', 'radial-glow', 'marker', 'sketch', 'frame'),
  seed: number,
  box: object({
    shape: oneOf('rect', 'pill', 'oval', 'circle', 'tape'),
    ...each(number, 'radius', 'rotation'),
    padding: quad,
    offset: pair,
    crop: object({ x: pair, y: pair }),
    target: oneOf('block', 'line', 'word'),
  }),
  fill: object({
    ...each(text, 'color', 'textureUrl'),
    ...each(number, 'opacity', 'textureScale'),
    gradient,
    textureFit: oneOf('tile', 'stretch'),
    slice: quad,
  }),
  stroke: object({ color: text, width: number, align: oneOf('inner', 'center', 'outer') }),
  glow: object({ color: text, radius: number, strength: number, blend: glowBlend }),
  marker: numbers('thickness', 'wobble', 'tilt', 'passes', 'gaps', 'grain'),
  sketch: object({
    ...each(number, 'loops', 'wobble', 'drift', 'tilt'),
    front: list(oneOf('tl', 't', 'tr', 'r', 'br', 'b', 'bl', 'l')),
  }),
  frame: object({
    corners: list(oneOf('tl', 'tr', 'bl', 'br')),
    sides: list(oneOf('left', 'right', 'top', 'bottom')),
    arm: number,
  }),
  shadows: list(
    object({ color: text, offset: pair, ...each(number, 'blur', 'spread', 'opacity') }),
  ),
  animation: object(each(backgroundPhase, 'in', 'out', 'loop')),
})

/**
 * A bare record rather than a descriptor, so the four names sit directly in a style instead of
 * under a member of their own.
 */
export const dropShadowNumbers = each(
  number,
  'dropShadowAlpha',
  'dropShadowAngle',
  'dropShadowBlur',
  'dropShadowDistance',
)

/**
 * The union sits inside the list of fills, so a mixed list such as `['#ffffff', 0]` fits; separate
 * lists of text and of numbers would refuse it. `textTransform` is marked as non-rendering at this
 * level.
 */
const runStyleFields = {
  fill: union(text, number, list(colour)),
  ...each(union(number, text), 'fontSize', 'fontWeight'),
  fontFamily: union(text, list(text)),
  fontStyle,
  textDecoration,
  ...each(colour, 'stroke', 'dropShadowColor', 'glowColor'),
  ...each(boolean, 'dropShadow', 'glow'),
  ...dropShadowNumbers,
  ...each(
    number,
    'letterSpacing',
    'strokeThickness',
    'dropShadowStrength',
    'glowRadius',
    'glowStrength',
  ),
  background: list(textBackground),
  glowBlend,
  ...nonRendering({ textTransform }),
}

export const runStyle = object(runStyleFields)

/**
 * The `textTransform` at the end replaces the non-rendering one spread in from `runStyleFields`,
 * because a later key wins. Moving it above the spread would bring the non-rendering mark back for
 * whole styles.
 */
const textStyleFields = {
  ...runStyleFields,
  align: textAlign,
  ...each(boolean, 'breakWords', 'trim', 'wordWrap'),
  fillGradientType: oneOf(0, 1),
  fillGradientStops: list(number),
  fillGradientAngle: number,
  fillGradientShape: oneOf('linear', 'radial'),
  fillGradientFocus: pair,
  fontVariant: oneOf('normal', 'small-caps'),
  ...each(number, 'leading', 'lineHeight', 'miterLimit', 'padding', 'wordWrapWidth'),
  ...each(number, 'borderRadius', 'backgroundOpacity', 'wordSpacing'),
  lineJoin,
  textBaseline: oneOf('alphabetic', 'top', 'hanging', 'middle', 'ideographic', 'bottom'),
  whiteSpace: oneOf('normal', 'pre', 'pre-line'),
  boxPadding: quad,
  backgroundColor: text,
  backgroundGradient: gradient,
  verticalAnchor: oneOf('top', 'center', 'bottom'),
  textTransform,
}

export const textStyle = object(textStyleFields)

/**
 * Stays a bare record, which is why the type below uses `StoredFields`.
 */
export const clipTextStyleFields = { ...textStyleFields, scaleMode: oneOf('font', 'locked') }
export type LegacyClipTextStyle = StoredFields<typeof clipTextStyleFields>
