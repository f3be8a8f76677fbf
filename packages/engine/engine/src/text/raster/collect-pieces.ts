/*
 * Turns a posed display tree into a flat list of quads, blur groups and replays, in the order of
 * the walk: a parent before its children, siblings in turn. One walk object is shared by the whole
 * recursion and gathers the glyph textures met so far and an extent that only grows. A node that
 * can be drawn neither as a quad nor as a blur group becomes a replay, which stands for its whole
 * subtree, so the walk goes no deeper there. World transforms are read as they stand, so they have
 * to be current before the call.
 */
import { compositorBlendOf } from '../../compositor/index.ts'
import {
  BlurFilter,
  Container,
  type DisplayObject,
  Graphics,
  Mesh,
  Sprite,
  type Texture,
} from '../../scene-graph/index.ts'
import { TextPiece } from '../rich-text/index.ts'
import { glyphKey, pictureKey, replayKey } from './raster-keys.ts'
import {
  type BlurPiece,
  type Box,
  boxOf,
  type QuadPicture,
  type QuadPiece,
  type TextRasterPiece,
  unionOf,
  widened,
} from './raster-pieces.ts'

type Walk = {
  scale: number
  /** Shadow and glow passes are sprites that show a glyph's texture. */
  glyphs: Map<Texture, TextPiece>
  extent: Box
}

/** Decides how each object of a posed tree reaches the compositor, and how far they all reach. */
export function collectPieces(
  root: DisplayObject,
  bounds: Box,
  scale: number,
): { pieces: TextRasterPiece[]; extent: Box } {
  const walk: Walk = { scale, glyphs: new Map(), extent: bounds }
  const pieces: TextRasterPiece[] = []
  visit(walk, root, pieces)
  return { pieces, extent: walk.extent }
}

/**
 * The flag is set only when addBlurGroup visits its own node again. It keeps that node's filters
 * from opening the same group once more, without end. Children do not inherit it, so their own
 * filters still count.
 */
function visit(
  walk: Walk,
  node: DisplayObject,
  pieces: TextRasterPiece[],
  isBlurred = false,
): void {
  if (!node.visible || !node.renderable || node.worldAlpha <= 0) return
  const hasFilters = !isBlurred && Boolean(node.filters?.length)
  if (hasFilters && addBlurGroup(walk, node, pieces)) return
  if (hasFilters || needsReplay(walk, node)) return addReplay(walk, node, pieces)

  const quad = node instanceof Sprite && quadOf(walk, node)
  if (quad) {
    walk.extent = unionOf(walk.extent, quad.box)
    pieces.push(quad)
  }
  if (node instanceof Container) for (const child of node.children) visit(walk, child, pieces)
}

/**
 * Whatever gets past these checks as a sprite has a blend that the compositor knows and, if it
 * shows a valid picture, a still image. The non-null assertions in placedQuad and pictureQuadOf
 * rest on that. A bare container needs no replay, as its children are visited one by one.
 */
function needsReplay({ glyphs }: Walk, node: DisplayObject): boolean {
  if (node.mask || node instanceof Graphics || node instanceof Mesh) return true
  if (!(node instanceof Sprite)) return false
  const isPicture = !(node instanceof TextPiece) && node.texture.valid && !glyphs.has(node.texture)
  return !compositorBlendOf(node.blendMode) || (isPicture && !stillImageOf(node))
}

/**
 * False means that nothing was added to the pieces and the caller has to replay the node whole.
 * True can also mean that there was nothing to draw.
 */
function addBlurGroup(walk: Walk, node: DisplayObject, pieces: TextRasterPiece[]): boolean {
  const blurs = node.filters!.filter((filter) => filter instanceof BlurFilter)
  if (node.mask || blurs.length < node.filters!.length) return false
  const inner: TextRasterPiece[] = []
  visit(walk, node, inner, true)
  // The group's own node may have filters, since they are the very blur being built. A replay
  // deeper down with a mask or filters of its own makes the whole group fall back.
  const isPlain = (piece: TextRasterPiece) =>
    piece.kind !== 'replay' ||
    (!piece.node.mask && (piece.node === node || !piece.node.filters?.length))
  if (!inner.every(isPlain)) return false
  // Has to come before the reduce over the quads' boxes, which has no start value and would throw
  // on an empty list.
  if (inner.length === 0) return true

  const padding = blurs.reduce((sum, filter) => sum + filter.padding, 0)
  const blur = { padding, strength: Math.abs(blurs[0]!.blur), quality: blurs[0]!.quality }
  if (inner.some(({ kind }) => kind === 'blur')) {
    for (const piece of inner) pieces.push(blurredAlone(piece, blur))
    return true
  }
  const quads = inner.filter((piece) => piece.kind === 'quad')
  // A single piece that is not a quad is enough to have the whole node replayed inside the blur;
  // drawBlurPiece then leaves the quads aside.
  const replay = quads.length < inner.length ? node : undefined
  const box = replay ? boxOf(node.getBounds(true)) : quads.map((quad) => quad.box).reduce(unionOf)
  if (replay) walk.extent = unionOf(walk.extent, widened(box, filterReachOf(node)))
  pieces.push({ kind: 'blur', quads, replay, box, ...blur })
  return true
}

/** A replay draws no filters, so a blur around blurs goes into each piece: their squares add up. */
function blurredAlone(
  piece: TextRasterPiece,
  blur: Pick<BlurPiece, 'padding' | 'strength' | 'quality'>,
): BlurPiece {
  if (piece.kind === 'blur') {
    // Strengths of 3 and 4 make 5, whereas the paddings are simply added.
    const strength = Math.hypot(piece.strength, blur.strength)
    return { ...piece, strength, padding: piece.padding + blur.padding }
  }
  const content = piece.kind === 'quad' ? { quads: [piece] } : { quads: [], replay: piece.node }
  return { kind: 'blur', ...content, box: piece.box, ...blur }
}

/**
 * Adds nothing if the box has no area. The size test is a negated "greater than" because NaN fails
 * every such comparison; a plain "less or equal" would let it through.
 */
function addReplay(walk: Walk, node: DisplayObject, pieces: TextRasterPiece[]): void {
  const bounds = node.getBounds(true)
  const box = widened(boxOf(bounds), filterReachOf(node))
  // An invisible drawing that is turned has NaN for its bounds.
  if (!(box[2] > box[0] && box[3] > box[1])) return
  walk.extent = unionOf(walk.extent, box)
  pieces.push({ kind: 'replay', key: replayKey(node, box[0], box[1], walk.scale), node, box })
}

const filterReachOf = ({ filters }: DisplayObject): number =>
  Math.ceil(Math.max(0, ...(filters ?? []).map(({ padding }) => padding)))

function quadOf(walk: Walk, sprite: Sprite): QuadPiece | undefined {
  // Registered during the walk, so a sprite that shares the texture is taken for a pass of this
  // glyph only if it comes later. An empty text gives no quad, though its children are still
  // visited.
  if (sprite instanceof TextPiece) walk.glyphs.set(sprite.texture, sprite)
  const glyph = walk.glyphs.get(sprite.texture)
  if (glyph) return glyph.text === '' ? undefined : glyphQuadOf(sprite, glyph)
  return sprite.texture.valid ? pictureQuadOf(sprite) : undefined
}

/** Placed by its measured size: its canvas is painted only if the compositor lacks the picture. */
function glyphQuadOf(sprite: Sprite, glyph: TextPiece): QuadPiece {
  const { width, height } = glyph.canvasSize()
  const { padding } = glyph.style
  const [unitsWide, unitsHigh] = [width / glyph.resolution, height / glyph.resolution]
  // The canvas reaches past the text by the padding on each side, and the anchor refers to the
  // text without it. A canvas of 120 pixels at resolution 2 is 60 units wide; with padding 5 and
  // anchor 0.5 it runs from -5 - 0.5 * 50 = -30 to 30.
  const x = -padding - sprite.anchor.x * (unitsWide - 2 * padding)
  const y = -padding - sprite.anchor.y * (unitsHigh - 2 * padding)
  return placedQuad(sprite, [x, y, x + unitsWide, y + unitsHigh], {
    key: glyphKey(glyph),
    width,
    height,
    image: () => {
      glyph.updateText(true)
      return glyph.canvas as HTMLCanvasElement
    },
  })
}

/**
 * A video frame counts as no still image, as does a texture without a source, so needsReplay sends
 * both to a replay.
 */
function stillImageOf({ texture }: Sprite): TexImageSource | undefined {
  const image = (texture.baseTexture.resource as { source?: TexImageSource } | null)?.source
  return image instanceof VideoFrame ? undefined : image
}

function pictureQuadOf(sprite: Sprite): QuadPiece {
  const { baseTexture: picture, trim, orig, frame } = sprite.texture
  const image = stillImageOf(sprite)!
  const { realWidth: width, realHeight: height } = picture
  // The anchor refers to the untrimmed size, while the quad covers only the trimmed part. With an
  // original width of 100, anchor 0.5 and a trim at 10 that is 60 wide, it runs from -40 to 20.
  const x = (trim?.x ?? 0) - sprite.anchor.x * orig.width
  const y = (trim?.y ?? 0) - sprite.anchor.y * orig.height
  return placedQuad(sprite, [x, y, x + (trim ?? orig).width, y + (trim ?? orig).height], {
    key: pictureKey(picture),
    width,
    height,
    image: () => image,
    window: {
      x: frame.x / picture.width,
      y: frame.y / picture.height,
      width: frame.width / picture.width,
      height: frame.height / picture.height,
    },
  })
}

/**
 * The corners go round from the top left as flat x, y pairs and keep any turn or skew. The box is
 * the upright rectangle around them, used for the extent and for blur regions.
 */
function placedQuad(
  sprite: Sprite,
  [left, top, right, bottom]: Box,
  picture: QuadPicture,
): QuadPiece {
  const { a, b, c, d, tx, ty } = sprite.worldTransform
  const points = [
    [left, top],
    [right, top],
    [right, bottom],
    [left, bottom],
  ] as const
  const xs = points.map(([x, y]) => a * x + c * y + tx)
  const ys = points.map(([x, y]) => b * x + d * y + ty)
  return {
    kind: 'quad',
    ...picture,
    corners: xs.flatMap((x, index) => [x, ys[index]!]),
    box: [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)],
    tint: premultipliedTint(sprite.tintValue, Math.min(sprite.worldAlpha, 1)),
    blend: compositorBlendOf(sprite.blendMode)!,
  }
}

/** Rounded to bytes as a replayed tree's colours are, so that both ways give the same picture. */
function premultipliedTint(tint: number, alpha: number): QuadPiece['tint'] {
  // Colours round to the nearest byte, alpha is cut off. Tint 0xff8000 at alpha 0.5 gives the
  // bytes 128, 64 and 0, with 127 for alpha.
  const channel = (shift: number) => Math.trunc(((tint >> shift) & 0xff) * alpha + 0.5) / 255
  return [channel(16), channel(8), channel(0), Math.trunc(alpha * 255) / 255]
}
