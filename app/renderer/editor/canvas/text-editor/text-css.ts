/*
 * Turns the renderer's text styles into CSS for the editable spans. A run's style is first laid
 * over the block's, and lengths, colours and font names are then converted one by one.
 * `fontSizeOf` and `styleOfRun` are shared with the insets, so that both resolve a run in the same
 * way.
 */
import { parseCssColor } from '@kavrix/editor-document'

import type { RichTextSnapshot, SnapshotStyle } from './rich-text-snapshot.ts'

const DEFAULT_FONT_SIZE = 26
const GENERIC_FAMILY = /^(?:serif|sans-serif|monospace|cursive|fantasy|system-ui|emoji)$/

export type TextCss = Record<string, string>

/** A gradient shows its first colour. */
function cssRgba(colour: unknown, extraAlpha = 1): string | undefined {
  const first: unknown = Array.isArray(colour) ? colour[0] : colour
  if (typeof first !== 'string') return undefined
  const [red, green, blue, alpha] = parseCssColor(first)
  // Channels come as shares of one: 0.5 becomes 128.
  const channels = [red, green, blue].map((channel) => Math.round(channel * 255))
  return `rgba(${channels.join(', ')}, ${alpha * extraAlpha})`
}

/** Unquoted, a name such as Jersey 10 is no valid family. */
function familyListOf(family: SnapshotStyle['fontFamily']): string {
  const names = [family ?? []].flat().flatMap((list) => list.split(','))
  const bare = names.map((name) => name.trim().replaceAll(/^["']|["']$/g, '')).filter(Boolean)
  // Generic names stay bare, because a quoted `serif` would be looked up as a font of that name.
  // The list `Jersey 10, serif` becomes `"Jersey 10", serif`.
  const quoted = bare.map((name) => (GENERIC_FAMILY.test(name) ? name : JSON.stringify(name)))
  return quoted.join(', ') || 'sans-serif'
}

/**
 * Reads 32 from both 32 and "32px". A size that is missing, unreadable or zero gives the default.
 */
export function fontSizeOf({ fontSize }: SnapshotStyle): number {
  return Number.parseFloat(String(fontSize)) || DEFAULT_FONT_SIZE
}

export function styleOfRun(block: SnapshotStyle, run: SnapshotStyle): SnapshotStyle {
  // A key that is present but undefined would otherwise cover the block's value in the spread.
  const own = Object.entries(run).filter(([, value]) => value !== undefined)
  return { ...block, ...Object.fromEntries(own) }
}

/** The page's closest match to how the renderer draws a run. */
export function textStyleToCss(
  block: RichTextSnapshot['style'],
  run: SnapshotStyle,
  linePitch: number,
  scale: number,
): TextCss {
  const style = styleOfRun(block, run)
  // Lengths in a style still lack the render scale: 10 at a render scale of 2 and a scale of 0.5
  // gives 10px. The line pitch is already in project pixels and takes the scale alone.
  const pixels = (length = 0) => `${length * block.renderScale * scale}px`
  const {
    dropShadowAngle: angle = 0,
    dropShadowDistance: distance = 0,
    strokeThickness = 0,
  } = style
  return {
    fontSize: pixels(fontSizeOf(style)),
    fontFamily: familyListOf(style.fontFamily),
    color: cssRgba(style.fill) ?? '#ffffff',
    fontWeight: String(style.fontWeight ?? 'normal'),
    fontStyle: style.fontStyle ?? 'normal',
    textDecorationLine: style.textDecoration || 'none',
    letterSpacing: `${style.letterSpacing ?? 0}em`,
    wordSpacing: `${style.wordSpacing ?? 0}em`,
    fontVariantLigatures: 'none',
    textRendering: 'geometricPrecision',
    ...(style.dropShadow && {
      textShadow: [
        pixels(Math.cos(angle) * distance),
        pixels(Math.sin(angle) * distance),
        pixels(style.dropShadowBlur),
        cssRgba(style.dropShadowColor, style.dropShadowAlpha) ?? 'black',
      ].join(' '),
    }),
    ...(strokeThickness > 0 && {
      WebkitTextStroke: `${pixels(strokeThickness)} ${cssRgba(style.stroke) ?? 'black'}`,
      paintOrder: 'stroke fill',
    }),
    ...(linePitch > 0 && { lineHeight: `${linePitch * scale}px` }),
  }
}
