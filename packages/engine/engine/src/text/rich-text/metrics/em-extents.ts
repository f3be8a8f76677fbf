import type { TextStyle } from '../../../scene-graph/index.ts'

/** The advance of a text and the reach of its ink from its origin, in em. */
type EmExtents = { width: number; left: number; right: number; ascent: number; descent: number }

/** Every size is scaled from this one, so an animated size measures nothing anew. */
const REFERENCE_SIZE = 1000
const MAX_REMEMBERED = 20_000
/** Any letter spacing but none turns ligatures off; graphemes drawn one by one cannot have them. */
const NO_LIGATURES_PX = 0.001
const GENERIC_FAMILY = /^(serif|sans-serif|monospace|cursive|fantasy|system-ui)$/

const remembered = new Map<string, EmExtents>()
let measuring: CanvasRenderingContext2D | undefined

/** To be called when the loaded fonts have changed. */
export function clearRichTextMeasureCaches(): void {
  remembered.clear()
  measuring = undefined
}

export function emExtentsOf(text: string, style: TextStyle): EmExtents {
  const key = `${style.fontStyle} ${style.fontVariant} ${style.fontWeight} ${style.fontFamily}\n${text}`
  const known = remembered.get(key)
  if (known) return known

  measuring ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!
  applyFont(measuring, style, REFERENCE_SIZE, 0)
  const metrics = measuring.measureText(text)
  const extents = {
    width: metrics.width / REFERENCE_SIZE,
    left: metrics.actualBoundingBoxLeft / REFERENCE_SIZE,
    right: metrics.actualBoundingBoxRight / REFERENCE_SIZE,
    ascent: metrics.actualBoundingBoxAscent / REFERENCE_SIZE,
    descent: metrics.actualBoundingBoxDescent / REFERENCE_SIZE,
  }
  if (remembered.size >= MAX_REMEMBERED) remembered.clear()
  remembered.set(key, extents)
  return extents
}

/** Measuring and painting share this, or what is drawn would not be what was measured. */
export function applyFont(
  context: CanvasRenderingContext2D,
  style: TextStyle,
  sizePx: number,
  letterSpacingPx: number,
): void {
  const families = [style.fontFamily].flat().join(',').split(',').map(cssFamilyOf).join(',')
  context.font = `${style.fontStyle} ${style.fontVariant} ${style.fontWeight} ${sizePx}px ${families}`
  context.letterSpacing = `${letterSpacingPx || NO_LIGATURES_PX}px`
  context.textRendering = 'geometricPrecision'
}

/** A canvas silently ignores a font whose family, like Jersey 10, needs quotes and has none. */
function cssFamilyOf(family: string): string {
  const name = family.trim()
  if (GENERIC_FAMILY.test(name)) return name
  return JSON.stringify(name.replace(/^(["'])(.*)\1$/, '$2').trim())
}
