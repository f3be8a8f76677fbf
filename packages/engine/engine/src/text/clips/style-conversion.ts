/*
 * Converts a document text style into rich text options. `toRichTextStyle` lays partial records
 * for effects, fill and box over the plain fields, later ones winning, and finally strips the
 * fields without a value. The role decides whether effects that the style does not name are reset
 * or left open. A background of kind `box` becomes plain background options, while the other kinds
 * become layers.
 */
import {
  type ActiveTextStyle,
  type Paint,
  type PaletteSlots,
  textBoxLook,
  type TextStyle,
} from '@kavrix/editor-document'

import type { Edges } from '../backgrounds/index.ts'
import { type RichTextStyleOptions, withOpacityStops } from '../rich-text/index.ts'
import { backgroundLayersOf, paintOf } from './background-conversion.ts'
import type { BackgroundPoses } from './background-poses.ts'
import type { TextTextures } from './text-clip-request.ts'
import { resolveTextColor } from './text-colour.ts'

export type StyleConversionOptions = {
  /** "active" changes only what it names; every other role draws exactly the effects it names. */
  role?: 'caption' | 'text' | 'run' | 'active'
  /** The block style that a run belongs to. */
  block?: TextStyle
  poses?: BackgroundPoses
  /** For lengths in em, where the style has no size of its own. */
  fontSize?: number
  /**
   * Top, right, bottom, left in final pixels, and so divided by the render scale before being
   * added to padding in em.
   */
  extraBoxPaddingPx?: Edges
  textures?: TextTextures
}

/**
 * Font size tracks scale runs from this same value, so both places must agree on it.
 */
export const DEFAULT_FONT_SIZE = 26
const MIN_RENDER_SCALE = 0.001

const DEFAULT_TEXT_STROKE = { stroke: '#000000', strokeThickness: 0 }
const DEFAULT_TEXT_SHADOW = {
  dropShadow: false,
  dropShadowColor: '#000000',
  dropShadowAlpha: 1,
  dropShadowAngle: Math.PI / 6,
  dropShadowBlur: 0,
  dropShadowDistance: 5,
}

export function toRichTextStyle(
  style: ActiveTextStyle,
  palette: PaletteSlots = {},
  options: StyleConversionOptions = {},
): RichTextStyleOptions {
  // Stroke, shadow and glow are taken out so that the document's nested records do not slip
  // through with `plain`; `effectsOf` supplies their converted form.
  const {
    stroke: _stroke,
    shadow: _shadow,
    glow: _glow,
    wrap,
    fill,
    backgrounds = [],
    ...plain
  } = style
  const layers = backgroundLayersOf(backgrounds, { ...options, palette })
  return withoutUnset({
    ...plain,
    ...effectsOf(style, palette, options),
    ...(wrap && { wordWrap: true, wordWrapWidth: wrap.width }),
    ...(options.role === 'text' && { padding: 0 }),
    ...fillOf(fill, palette),
    ...boxOf(style, palette, options),
    ...(layers.length > 0 && { background: layers }),
  })
}

export function textRenderScale({ renderScale = 1 }: Pick<TextStyle, 'renderScale'>): number {
  // `Math.max` would let NaN through, so it is refused here. Zero and negative scales are raised
  // to 0.001, which also keeps the division in `boxOf` away from zero.
  if (!Number.isFinite(renderScale)) {
    throw new Error(`Text render scale ${renderScale} is not a finite number`)
  }
  return Math.max(MIN_RENDER_SCALE, renderScale)
}

function effectsOf(
  { stroke, shadow, glow }: TextStyle,
  palette: PaletteSlots,
  { role, block }: StyleConversionOptions,
): RichTextStyleOptions {
  // The resets come first so that named effects override them. A run without a stroke thus gets
  // thickness 0 instead of its block's stroke, and `glow: false` switches off the block's glow
  // unless the run has its own.
  return {
    ...(role !== 'active' && { ...DEFAULT_TEXT_STROKE, ...DEFAULT_TEXT_SHADOW }),
    ...(role === 'run' && block?.glow && { glow: false }),
    ...(stroke && {
      stroke: resolveTextColor(stroke.color, palette),
      strokeThickness: stroke.width,
    }),
    ...(shadow && {
      dropShadow: true,
      dropShadowColor: resolveTextColor(shadow.color, palette),
      dropShadowAlpha: shadow.opacity,
      dropShadowAngle: shadow.angle,
      dropShadowBlur: shadow.blur,
      dropShadowDistance: shadow.distance,
      dropShadowStrength: shadow.strength,
    }),
    ...(glow && {
      glow: true,
      glowColor: resolveTextColor(glow.color, palette),
      glowRadius: glow.radius,
      glowStrength: glow.strength,
      glowBlend: glow.blend,
    }),
  }
}

function fillOf(fill: Paint | undefined, palette: PaletteSlots): RichTextStyleOptions {
  const { color, gradient } = paintOf(fill, palette)
  if (!gradient) return { fill: color }
  const { opacityStops, shape, angle, focus } = gradient
  // Sorts a copy, leaving the document's stops as they were. Colours and offsets are both read
  // from it, so they match index by index.
  const stops = gradient.stops.toSorted((a, b) => a.offset - b.offset)
  const colours = stops.map((stop) => stop.color)
  return {
    fill: opacityStops ? withOpacityStops(colours, opacityStops) : colours,
    fillGradientStops: stops.map(({ offset }) => offset),
    fillGradientShape: shape,
    ...(shape === 'radial' ? { fillGradientFocus: focus } : { fillGradientAngle: angle }),
  }
}

function boxOf(
  style: TextStyle,
  palette: PaletteSlots,
  { poses, fontSize, extraBoxPaddingPx: extra }: StyleConversionOptions,
): RichTextStyleOptions {
  const em = style.fontSize ?? fontSize ?? DEFAULT_FONT_SIZE
  const { fill, opacity, radius, padding } = textBoxLook(style) ?? {}
  const box = style.backgrounds?.find(({ look }) => look.kind === 'box')
  // A box without a pose counts as fully opaque.
  const alpha = (box && poses?.get(box)?.alpha) ?? 1
  const { color, gradient } = paintOf(fill, palette)
  // With a padding of 0.5, an em of 40, an extra of 10 and a render scale of 2, the edge is 20 + 5
  // = 25.
  const edgeAt = (side: number) =>
    (padding?.[side] ?? 0) * em + (extra?.[side] ?? 0) / textRenderScale(style)
  // The opacity is left out when the look has none and the pose is opaque; otherwise the two
  // multiply, so 0.8 at an alpha of 0.5 gives 0.4.
  return {
    backgroundColor: color,
    backgroundGradient: gradient,
    ...((opacity !== undefined || alpha !== 1) && { backgroundOpacity: (opacity ?? 1) * alpha }),
    ...(radius !== undefined && { borderRadius: radius * em }),
    ...((padding || extra) && { boxPadding: [edgeAt(0), edgeAt(1), edgeAt(2), edgeAt(3)] }),
  }
}

/** These records are laid over one another, where a field without a value would erase one. */
const withoutUnset = (options: RichTextStyleOptions): RichTextStyleOptions =>
  Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined))
