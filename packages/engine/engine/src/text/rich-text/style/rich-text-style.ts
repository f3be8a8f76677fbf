/*
 * Extends the library's text style with box, background, glow, gradient and decoration values, and
 * keeps lengths apart from the scale that turns them into pixels. Plain options are filtered and
 * given defaults on the way in, while another style is taken over along with its render scale.
 * Every changed copy goes through `clone` and `with`, so the class of the style survives.
 * `createRenderStyle` ends that path by multiplying the scale into the lengths. The subclass and
 * the helpers below it keep opacity stops attached to a colour list whenever the library replaces
 * that list.
 */
import { type ITextStyle, TextStyle } from '../../../scene-graph/index.ts'
import {
  type BackgroundGradient,
  type BackgroundLayer,
  type Edges,
  GLOW_BLENDS,
  type GlowBlend,
  normalizeBackgroundGradient,
  normalizeBackgroundSpec,
  type OpacityStop,
  type Pair,
} from '../../backgrounds/index.ts'

const DEFAULT_FONT_SIZE = 26
const DEFAULT_CANVAS_PADDING = 20

/**
 * Read from the library's own defaults, so filtering and serializing cover the same keys.
 */
const BASE_KEYS = Object.keys(TextStyle.defaultStyle) as (keyof ITextStyle)[]

/**
 * Both the option type and `serialize` are built from this list. A new field has to be entered
 * here, or options reject it and serialized styles lose it.
 */
const ADDED_KEYS = [
  'dropShadowStrength',
  'boxPadding',
  'borderRadius',
  'backgroundColor',
  'backgroundOpacity',
  'background',
  'backgroundGradient',
  'glow',
  'glowColor',
  'glowRadius',
  'glowStrength',
  'glowBlend',
  'fillGradientAngle',
  'fillGradientShape',
  'fillGradientFocus',
  'textDecoration',
  'textTransform',
  'wordSpacing',
  'verticalAnchor',
] as const

export type TextFill = ITextStyle['fill']
/** The colours of a gradient, which may carry its opacity along. */
export type GradientFill = string[] & { opacityStops?: readonly OpacityStop[] }

export type RichTextStyleOptions = Partial<
  Omit<ITextStyle, 'fontWeight'> & { fontWeight: string | number } & Pick<
      RichTextStyle,
      (typeof ADDED_KEYS)[number]
    >
>

export type ResolvedTextStyle = {
  fontSize: number
  strokeThicknessPx: number
  boxPaddingPx: Edges
  borderRadiusPx: number
  dropShadowDistancePx: number
  dropShadowBlurPx: number
  wordWrapWidthPx: number
}

/**
 * Lengths are style units, which `renderScale` turns into pixels; letter spacing, word spacing,
 * line height and the glow radius are in em.
 */
export class RichTextStyle extends TextStyle {
  glow?: boolean
  glowColor?: string | number
  glowRadius?: number
  glowStrength?: number
  glowBlend?: GlowBlend
  /**
   * Undefined is not the same as 1: it lets the strength of the block apply.
   */
  dropShadowStrength?: number
  /** Degrees. */
  fillGradientAngle?: number
  fillGradientShape?: 'linear' | 'radial'
  fillGradientFocus?: Pair
  backgroundColor?: string | number
  backgroundOpacity: number
  background?: readonly BackgroundLayer[]
  backgroundGradient?: BackgroundGradient
  textDecoration: string
  textTransform: string
  boxPadding: Edges
  borderRadius: number
  wordSpacing: number
  verticalAnchor?: 'top' | 'center' | 'bottom'
  /** Taken over only from another style; after options it is assigned. */
  renderScale: number

  constructor(source: RichTextStyleOptions | RichTextStyle = {}) {
    const original = source instanceof RichTextStyle ? source : undefined
    // Plain options are stripped of undefined values first, whereas a style is complete and goes
    // to the library as it is.
    super(original ?? baseOptionsOf(source))
    this.glow = source.glow
    this.glowColor = source.glowColor
    this.glowRadius = source.glowRadius
    this.glowStrength = source.glowStrength
    // A blend that is not in the list becomes undefined.
    this.glowBlend = GLOW_BLENDS.find((blend) => blend === source.glowBlend)
    this.dropShadowStrength = source.dropShadowStrength
    this.fillGradientAngle = source.fillGradientAngle
    this.fillGradientShape = source.fillGradientShape
    this.fillGradientFocus = source.fillGradientFocus && [...source.fillGradientFocus]
    this.backgroundColor = source.backgroundColor || undefined
    this.backgroundOpacity = source.backgroundOpacity ?? 1
    // The layers of another style are normalized already, so copies share one array. Replace it
    // rather than change it in place.
    this.background =
      original?.background ?? normalizeBackgroundSpec(source.background) ?? undefined
    this.backgroundGradient = normalizeBackgroundGradient(source.backgroundGradient) ?? undefined
    this.textDecoration = source.textDecoration || 'none'
    this.textTransform = source.textTransform || 'none'
    this.boxPadding = source.boxPadding ?? [0, 0, 0, 0]
    this.borderRadius = source.borderRadius ?? 0
    this.wordSpacing = source.wordSpacing ?? 0
    this.verticalAnchor = source.verticalAnchor
    this.renderScale = original?.renderScale ?? 1
  }

  /**
   * Calls the constructor of the actual class, so a subclass stays itself. Every subclass must
   * therefore accept a style as its only argument.
   */
  override clone(): this {
    return new (this.constructor as new (source: RichTextStyle) => this)(this)
  }

  /** A copy with the values that are defined laid over it. */
  with(values: RichTextStyleOptions): this {
    // An undefined value leaves the present one alone and cannot be used to clear a field.
    const defined = Object.entries(values).filter(([, value]) => value !== undefined)
    // Assigning runs the setters, which is how a new fill gets its opacity stops in the subclass.
    const copy = Object.assign(this.clone(), Object.fromEntries(defined) as object)
    if (values.background) copy.background = normalizeBackgroundSpec(values.background) ?? undefined
    // A whole style passed as values would bring its own render scale along.
    copy.renderScale = this.renderScale
    return copy
  }

  serialize(): RichTextStyleOptions {
    return Object.fromEntries([...BASE_KEYS, ...ADDED_KEYS].map((key) => [key, this[key]]))
  }

  /**
   * Only lengths in style units are multiplied: at scale 2 a padding of [1, 2, 3, 4] becomes [2,
   * 4, 6, 8]. Values in em stay out, since they grow with the font size.
   */
  resolve(): ResolvedTextStyle {
    const scale = this.renderScale
    const [top, right, bottom, left] = this.boxPadding
    return {
      fontSize: fontSizeOf(this) * scale,
      strokeThicknessPx: this.strokeThickness * scale,
      boxPaddingPx: [top * scale, right * scale, bottom * scale, left * scale],
      borderRadiusPx: this.borderRadius * scale,
      dropShadowDistancePx: this.dropShadowDistance * scale,
      dropShadowBlurPx: this.dropShadowBlur * scale,
      wordWrapWidthPx: this.wordWrapWidth * scale,
    }
  }

  /** A copy whose style units are pixels. */
  createRenderStyle(): this {
    const pixels = this.resolve()
    const copy = this.with({
      fontSize: pixels.fontSize,
      strokeThickness: pixels.strokeThicknessPx,
      boxPadding: pixels.boxPaddingPx,
      borderRadius: pixels.borderRadiusPx,
      dropShadowDistance: pixels.dropShadowDistancePx,
      dropShadowBlur: pixels.dropShadowBlurPx,
      wordWrapWidth: pixels.wordWrapWidthPx,
    })
    // The scale is now part of the lengths, and `with` has just restored it. Left at 2, it would
    // turn a font of 30, already 60 here, into 120 at the next `resolve`.
    copy.renderScale = 1
    return copy
  }
}

/** The library copies a list of colours without what it carries; this style puts it back. */
export class OpacityStopsTextStyle extends RichTextStyle {
  constructor(source: RichTextStyleOptions | RichTextStyle = {}) {
    super(source)
    // While `super` runs, the setter sees only the library's bare copy of the list, so the stops
    // are fetched from the source itself.
    attachOpacityStops(source.fill, this.fill)
  }

  /**
   * Needed beside the setter: an accessor that overrides only one half hides the inherited other
   * half, and reading would give undefined.
   */
  override get fill(): TextFill {
    return super.fill
  }

  override set fill(fill: TextFill) {
    super.fill = fill
    // Reads back the list that the library has stored, because the stops must sit on that one and
    // not on the caller's.
    attachOpacityStops(fill, super.fill)
  }
}

/**
 * Hands back the same object if it already has the right class, so a later change reaches every
 * holder. Anything else is copied into a new style.
 */
export function asOpacityStopsStyle(
  style: RichTextStyleOptions | undefined,
): OpacityStopsTextStyle {
  return style instanceof OpacityStopsTextStyle ? style : new OpacityStopsTextStyle(style)
}

/** Colours whose JSON form includes the stops, so that cache keys tell them apart. */
export function withOpacityStops(
  colours: string[],
  opacityStops: readonly OpacityStop[],
): GradientFill {
  // Marks the given array itself and returns it; no new list is made.
  return Object.assign(colours, {
    opacityStops,
    // The colours are spread into a plain array because the marked one would call this function
    // again for its own JSON form, without end.
    toJSON: () => ({ colors: [...colours], opacityStops }),
  })
}

/** Before the render scale. */
export function fontSizeOf({ fontSize }: Pick<RichTextStyleOptions, 'fontSize'>): number {
  // '30px' gives 30. A missing size, zero or text that does not start with a number gives 26.
  return (
    (typeof fontSize === 'string' ? Number.parseFloat(fontSize) : fontSize) || DEFAULT_FONT_SIZE
  )
}

/** In pixels; without end when the style does not wrap. */
export function wrapWidthOf(style: RichTextStyle): number {
  // A width of 300 at scale 2 wraps at 600 pixels; zero or less counts as no wrapping.
  return style.wordWrap && style.wordWrapWidth > 0
    ? style.wordWrapWidth * style.renderScale
    : Infinity
}

function attachOpacityStops(source: TextFill | undefined, target: TextFill): void {
  const stops = Array.isArray(source) && (source as GradientFill).opacityStops
  if (stops && Array.isArray(target)) withOpacityStops(target as string[], stops)
}

function baseOptionsOf(options: RichTextStyleOptions): Partial<ITextStyle> {
  // Dropping undefined values keeps them from overwriting the two defaults below or those of the
  // library.
  const given = BASE_KEYS.filter((key) => options[key] !== undefined).map((key) => [
    key,
    options[key],
  ])
  return { lineJoin: 'round', padding: DEFAULT_CANVAS_PADDING, ...Object.fromEntries(given) }
}
