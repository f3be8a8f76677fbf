/*
 * Builds the string keys under which rasters are cached, so that equal keys mean the same pixels.
 * Glyphs are keyed by text, resolution and a hash of their style, pictures by identity and
 * version, replays by a hash over a recursive description of the tree. The parts are joined as
 * JSON, which keeps neighbouring values apart whatever they contain. Anything that changes the
 * painting has to enter a key, or an outdated raster would be shown.
 */
import {
  type BaseTexture,
  BlurFilter,
  Container,
  type DisplayObject,
  type Filter,
  Graphics,
  Matrix,
  Mesh,
  Sprite,
  Text,
  type TextStyle,
  Texture,
} from '../../scene-graph/index.ts'
import type { RichTextStyleOptions } from '../rich-text/index.ts'

/**
 * The values are hashed by position, without their names. The type check ensures that each name
 * exists on the style, not that the list is complete, so a new style field that affects painting
 * has to be added here.
 */
const GLYPH_STYLE_KEYS = [
  'align',
  'breakWords',
  'dropShadow',
  'dropShadowAlpha',
  'dropShadowAngle',
  'dropShadowBlur',
  'dropShadowColor',
  'dropShadowDistance',
  'fill',
  'fillGradientType',
  'fillGradientStops',
  'fontFamily',
  'fontSize',
  'fontStyle',
  'fontVariant',
  'fontWeight',
  'leading',
  'letterSpacing',
  'lineHeight',
  'lineJoin',
  'miterLimit',
  'padding',
  'stroke',
  'strokeThickness',
  'textBaseline',
  'trim',
  'whiteSpace',
  'wordWrap',
  'wordWrapWidth',
] as const satisfies (keyof TextStyle)[]

/**
 * Spares an unchanged glyph the work of listing and hashing its style each time.
 */
type GlyphMemo = {
  text: string
  style: TextStyle
  version: number
  resolution: number
  key: string
}

const glyphMemos = new WeakMap<Text, GlyphMemo>()

/** Equal for all glyphs whose canvases would be painted alike. */
export function glyphKey(glyph: Text): string {
  const { text, style, resolution } = glyph
  const memo = glyphMemos.get(glyph)
  const isCurrent =
    memo?.text === text &&
    memo.style === style &&
    memo.version === style.styleID &&
    memo.resolution === resolution
  // The style is compared by identity and by styleID, so an edit in place is noticed only if it
  // changes that number.
  if (isCurrent) return memo.key
  // Read apart from the list because these two belong to the rich text options, not to the plain
  // style type.
  const { fillGradientShape, fillGradientFocus }: RichTextStyleOptions = style
  const plainValues = GLYPH_STYLE_KEYS.map((field) => style[field])
  const values = JSON.stringify([...plainValues, fillGradientShape, fillGradientFocus])
  const key = JSON.stringify(['glyph', text, resolution, styleHash(values)])
  glyphMemos.set(glyph, { text, style, version: style.styleID, resolution, key })
  return key
}

/** A 64-bit hash in two lanes, as 16 hexadecimal digits. */
export function styleHash(text: string): string {
  let [low, high] = [0xdeadbeef, 0x41c6ce57]
  for (let index = 0; index < text.length; index++) {
    const unit = text.charCodeAt(index)
    // Math.imul keeps each lane within 32 bits; an ordinary product would lose its low bits to
    // rounding.
    low = Math.imul(low ^ unit, 0x9e3779b1)
    high = Math.imul(high ^ unit, 0x5f356495)
  }
  // The order matters: the high lane is mixed with the low lane's new value, not with its old one.
  low = mixLanes(low, high)
  return hexOf(mixLanes(high, low)) + hexOf(low)
}

const mixLanes = (own: number, other: number): number =>
  Math.imul(own ^ (own >>> 16), 0x85ebca6b) ^ Math.imul(other ^ (other >>> 13), 0xc2b2ae35)

/**
 * The shift turns a negative lane into its unsigned value, so -1 becomes ffffffff. The padding
 * gives 1f as 0000001f, without which two joined lanes could be split in more than one way.
 */
const hexOf = (lane: number): string => (lane >>> 0).toString(16).padStart(8, '0')

/** The version counts too: a background's canvas is painted again under the same texture. */
const identityOf = ({ uid, dirtyId }: BaseTexture) => [uid, dirtyId]

export const pictureKey = (picture: BaseTexture): string =>
  JSON.stringify(['texture', ...identityOf(picture), picture.realWidth, picture.realHeight])

/**
 * Position and scale stay outside the hash. They belong in the key because the raster is painted
 * from that corner at that scale.
 */
export function replayKey(node: DisplayObject, x: number, y: number, scale: number): string {
  // Hand-drawn looks have thousands of points, too many to keep as a key.
  return JSON.stringify(['replay', styleHash(JSON.stringify(signatureOf(node))), x, y, scale])
}

/**
 * Describes a node and, through recursion, its mask and its shown children in order. Changes
 * inside a hidden child leave the result as it was, while hiding or showing one alters it. World
 * transforms are used, so moving a parent changes the signature as well.
 */
function signatureOf(node: DisplayObject): unknown[] {
  const isPainted = node instanceof Sprite || node instanceof Graphics || node instanceof Mesh
  const children = node instanceof Container ? node.children : []
  return [
    headOf(node),
    entriesOf(node.worldTransform),
    node.worldAlpha,
    isPainted ? [node.blendMode, node.tint] : null,
    node.filters?.map(filterSignatureOf),
    node.mask instanceof Container ? signatureOf(node.mask) : null,
    children.filter(({ visible, renderable }) => visible && renderable).map(signatureOf),
  ]
}

/**
 * The special kinds are tested before the general ones, so a text that is also a sprite is
 * described by its glyph key and not by its texture.
 */
function headOf(node: DisplayObject): unknown[] {
  if (node instanceof Text) return ['text', glyphKey(node), node.anchor.x, node.anchor.y]
  if (node instanceof Mesh) {
    const { texture, verticesBuffer, uvBuffer } = node
    return ['mesh', identityOf(texture.baseTexture), verticesBuffer.data, uvBuffer.data]
  }
  if (node instanceof Graphics) {
    node.finishPoly()
    // Serialised here because the replacer is needed for drawing data only; the outer call has
    // none.
    return ['graphics', JSON.stringify(node.geometry.graphicsData, writeDrawingValue)]
  }
  if (node instanceof Sprite) {
    const { baseTexture, frame } = node.texture
    return [
      'sprite',
      identityOf(baseTexture),
      frame.x,
      frame.y,
      frame.width,
      frame.height,
      node.anchor.x,
      node.anchor.y,
    ]
  }
  return ['container']
}

/**
 * JSON.stringify passes the object that holds the field as this, so it cannot be an arrow
 * function. Points whose holder has no shape field, such as a polygon's own, are kept.
 */
function writeDrawingValue(this: object, field: string, value: unknown): unknown {
  // Beside a shape, the points are only its triangulation, which appears at the first drawing.
  if (field === 'points' && 'shape' in this) return undefined
  if (value instanceof Texture) return ['texture', ...identityOf(value.baseTexture)]
  return value instanceof Matrix ? entriesOf(value) : value
}

const filterSignatureOf = (filter: Filter) => [
  filter instanceof BlurFilter ? [filter.blur, filter.quality] : filter.constructor.name,
  filter.resolution,
  filter.padding,
]

/**
 * Bare numbers in a fixed order, so equal matrices give equal text whatever else the objects
 * carry.
 */
const entriesOf = ({ a, b, c, d, tx, ty }: Matrix) => [a, b, c, d, tx, ty]
