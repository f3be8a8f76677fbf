/*
 * Checks the replay by its pixels: a scene is built as a display tree, drawn a second time by hand
 * on a 2D canvas, and the two pictures have to agree. Both sides work in scene units and double
 * them, giving 160 by 90 pixels for 80 by 45 units. Further tests cover rectangular masks, texts
 * with and without room in the cache, and trees that are refused. Where textures on loan are
 * counted at the end, none may be left, even after an error.
 */
import { expect, test } from 'vitest'

import {
  ALPHA_MODES,
  BLEND_MODES,
  BlurFilter,
  Container,
  Graphics,
  NineSlicePlane,
  SCALE_MODES,
  SimplePlane,
  Sprite,
  Text,
  Texture,
} from '../../scene-graph/index.ts'
import type { DisplayObject } from '../../scene-graph/index.ts'
import { renderComposite } from '../caches/composites.ts'
import { requestRaster } from '../caches/rasters.ts'
import type { Compositor } from '../compositor.ts'
import type { CompositorTexture } from '../gl/textures.ts'
import {
  canvasPicture,
  createTestCompositor,
  expectSamePicture,
  inVisualPass,
  readTexture,
  texturesOnLoan,
} from '../testing/index.ts'
import type { Picture } from '../testing/index.ts'
import { replayDisplayTree } from './replay-display-tree.ts'

type Context = OffscreenCanvasRenderingContext2D

const groupOf = (...children: DisplayObject[]): Container => {
  const group = new Container()
  for (const child of children) group.addChild(child)
  return group
}

/**
 * The mask is also added as a child, so that its world transform is updated together with the rest
 * of the tree.
 */
const maskedBy = (mask: Graphics, ...children: DisplayObject[]): Container =>
  Object.assign(groupOf(mask, ...children), { mask })

/**
 * Without a position and size the box covers the whole scene of 80 by 45 units.
 */
const box = (colour: number, x = 0, y = 0, width = 80, height = 45): Graphics =>
  new Graphics().beginFill(colour).drawRect(x, y, width, height)

const disc = (x: number, y: number, radius: number): Graphics =>
  new Graphics().beginFill(0xffffff).drawCircle(x, y, radius)

/**
 * Red, with a green band of 20 by 10 in the top right corner; the lopsided pattern gives away a
 * wrong turn, flip or stretch.
 */
const tiles = (): HTMLCanvasElement => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 30, height: 30 })
  const context = canvas.getContext('2d')!
  fill(context, '#ff0000', 0, 0, 30, 30)
  fill(context, '#00ff00', 10, 0, 20, 10)
  return canvas
}

const fill = (
  context: Context | CanvasRenderingContext2D,
  colour: string,
  ...[x = 0, y = 0, width = 80, height = 45]: number[]
): void => {
  context.fillStyle = colour
  context.fillRect(x, y, width, height)
}

/**
 * A clip can only be narrowed, so callers need save and restore around it to draw outside the disc
 * later.
 */
const clipToDisc = (context: Context, x: number, y: number, radius: number): void => {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.clip()
}

/** The scene from (0, 0) to (80, 45) at two pixels a unit, reached by way of a translation. */
const replayed = (compositor: Compositor, tree: Container, root = true): Picture => {
  // Gives the tree a parent, whose transform updateTransform reads.
  groupOf(tree)
  tree.updateTransform()
  // The frame begins at (7, 3) and the translation moves the tree by the same amount, so the point
  // (0, 0) still lands in the corner.
  const frame = { x: 7, y: 3, width: 80, height: 45, root, translate: [7, 3] as const }
  const render = (target: CompositorTexture): void =>
    replayDisplayTree(compositor, tree, target, frame, ({ text }) => text, undefined, false, 2)
  const source = { width: 160, height: 90, metadata: undefined, render }
  return inVisualPass(compositor, () => {
    // The two paths cover both values of frame.root, which decides how the projection and the
    // scissor count rows.
    const texture = root
      ? requestRaster(compositor, 'tree', () => source).handle
      : renderComposite(compositor, 160, 90, render)
    return readTexture(compositor, texture, 'uploaded')
  })
}

const onCanvas = (draw: (context: Context) => void): Picture =>
  canvasPicture(160, 90, (context) => {
    context.scale(2, 2)
    draw(context)
  })

const SCENES: [string, () => Container, (context: Context) => void][] = [
  [
    'tinted, translucent, moved and hidden shapes',
    () =>
      groupOf(
        Object.assign(box(0xff8000, 0, 0, 30, 20), { tint: 0x80ffff, alpha: 0.5, x: 10 }),
        Object.assign(groupOf(box(0xffffff)), { alpha: 0 }),
        box(0x0000ff, 50, 5, 10, 10).beginFill(0x00ff00, 0.5).drawRect(50, 20, 20, 20),
      ),
    (context) => {
      // Colour 0xff8000 times tint 0x80ffff is 0x808000, at half alpha, and x moves the box to 10.
      // The white box in the group of alpha 0 leaves no trace.
      fill(context, '#80800080', 10, 0, 30, 20)
      fill(context, '#0000ff', 50, 5, 10, 10)
      fill(context, '#00ff0080', 50, 20, 20, 20)
    },
  ],
  [
    'a drawing too large for one batch of the scene graph',
    () => {
      const drawing = new Graphics()
      for (let x = 0; x < 80; x += 1) {
        // The colour changes at x = 30, so the second batch begins partway through the points and
        // its indices have to be counted afresh.
        drawing.beginFill(x < 30 ? 0xff0000 : 0x0000ff).drawRect(x, 5, 1, 20)
      }
      return Object.assign(drawing, { y: 10 })
    },
    (context) => {
      // The rectangles start at y 5 and the drawing is moved down by 10, hence 15.
      fill(context, '#ff0000', 0, 15, 30, 20)
      fill(context, '#0000ff', 30, 15, 50, 20)
    },
  ],
  [
    'a turned sprite multiplied onto a shape',
    () =>
      groupOf(
        box(0x808080),
        Object.assign(new Sprite(Texture.from(tiles())), {
          x: 40,
          angle: 90,
          blendMode: BLEND_MODES.MULTIPLY,
        }),
      ),
    (context) => {
      fill(context, '#808080')
      // A quarter turn about (40, 0) sends a point (x, y) of the sprite to (40 - y, x). The band
      // from (10, 0) to (30, 10) therefore covers x 30 to 40 and y 10 to 30. Multiplying by the
      // grey 0x80 halves the full channels.
      fill(context, '#800000', 10, 0, 30, 30)
      fill(context, '#008000', 30, 10, 10, 20)
    },
  ],
  [
    'a picture stretched in nine slices',
    () =>
      Object.assign(new NineSlicePlane(Texture.from(tiles()), 12, 12, 12, 12), {
        width: 70,
        height: 40,
      }),
    (context) => {
      fill(context, '#ff0000', 0, 0, 70, 40)
      // The borders of 12 keep their size and the middle 6 units stretch to 46. The band starts at
      // x 10, inside the left border, and so stays there, while its end moves with the right edge
      // from 30 to 70.
      fill(context, '#00ff00', 10, 0, 60, 10)
    },
  ],
  [
    'round masks, nested and side by side',
    () =>
      groupOf(
        maskedBy(
          disc(20, 20, 18),
          maskedBy(disc(35, 20, 15), box(0xff0000)),
          box(0x00ff00, 0, 25, 80, 20),
        ),
        maskedBy(disc(60, 15, 12), box(0x0000ff)),
      ),
    (context) => {
      context.save()
      clipToDisc(context, 20, 20, 18)
      context.save()
      clipToDisc(context, 35, 20, 15)
      fill(context, '#ff0000')
      context.restore()
      // Drawn after the inner mask has ended, so it shows whether the stencil went back to the
      // outer level.
      fill(context, '#00ff00', 0, 25, 80, 20)
      context.restore()
      clipToDisc(context, 60, 15, 12)
      // The blue box spans the scene, so counts left over from the first group of masks would let
      // it show there as well.
      fill(context, '#0000ff')
    },
  ],
  [
    'masks that leave nothing',
    () =>
      groupOf(
        maskedBy(box(0, 200, 0), box(0xff0000)),
        maskedBy(Object.assign(disc(20, 20, 18), { visible: false }), box(0xff0000)),
        maskedBy(box(0, 0, 0, 9, 9), maskedBy(box(0, 20, 20, 9, 9), box(0xff0000))),
      ),
    () => undefined,
  ],
]

test.each(SCENES)('%s look as on a 2D canvas', (_, build, draw) => {
  const compositor = createTestCompositor()
  // The canvas smooths curved edges while a stencil takes or leaves a pixel, so edges are not
  // compared.
  const comparison = { tolerance: 2, skipEdges: true }
  expectSamePicture(replayed(compositor, build()), onCanvas(draw), comparison)
  expect(texturesOnLoan(compositor)).toBe(0)
})

test.each([true, false])('rectangular masks need no stencil (root: %s)', (root) => {
  // The quarter turn takes this box to x 20 to 60 and y 0 to 15. Within the outer mask, x 10 to 40
  // and y 5 to 35, that leaves 20 by 10 units at (20, 5).
  const upright = Object.assign(box(0, 0, -60, 15, 40), { angle: 90 })
  const tree = maskedBy(box(0, 10, 5, 30, 30), maskedBy(upright, box(0xff0000)))
  expectSamePicture(
    replayed(createTestCompositor(), tree, root),
    onCanvas((context) => fill(context, '#ff0000', 20, 5, 20, 10)),
  )
})

// With 0 bytes the rasters share one texture, so the second text overwrites the first. The sprite
// drawn last shows the first text again, which then has to be rastered anew.
test.each([undefined, 0])('each glyph shows itself with a cache of %s bytes', (textCacheBytes) => {
  const style = { fontSize: 20, fill: 0xffffff }
  const [first, second] = [new Text('F', style), new Text('j', style)]
  // Matches the two pixels per unit of the replay, so that the canvases can be copied to the
  // expected picture unscaled.
  for (const text of [first, second]) text.resolution = 2
  second.x = 25
  const echo = Object.assign(new Sprite(first.texture), { x: 50 })
  const shown = replayed(createTestCompositor({ textCacheBytes }), groupOf(first, second, echo))
  const expected = canvasPicture(160, 90, (context) => {
    for (const [{ canvas }, x] of [
      [first, 0],
      [second, 50],
      [first, 100],
    ] as const) {
      context.drawImage(canvas as HTMLCanvasElement, x, 0)
    }
  })
  // Guards against two empty pictures passing as equal.
  expect(expected.data).toContain(255)
  expectSamePicture(shown, expected, { tolerance: 3 })
})

/**
 * Its own _render keeps it from being treated as a sprite, although it is one by class.
 */
class Hologram extends Sprite {
  protected override _render(): void {}
}

const spriteWith = (options: object): Sprite => new Sprite(Texture.from(tiles(), options))

test.each<[string, () => DisplayObject]>([
  [
    `blend mode ${BLEND_MODES.OVERLAY}`,
    () => Object.assign(box(0), { blendMode: BLEND_MODES.OVERLAY }),
  ],
  ['filters BlurFilter', () => Object.assign(box(0), { filters: [new BlurFilter()] })],
  ['mask Hologram', () => Object.assign(box(0), { mask: new Hologram() })],
  ['display object Hologram', () => new Hologram()],
  ['mesh drawn unbatched (SimplePlane)', () => new SimplePlane(Texture.WHITE, 10, 10)],
  ['texture scale mode 0', () => spriteWith({ scaleMode: SCALE_MODES.NEAREST })],
  ['straight-alpha texture', () => spriteWith({ alphaMode: ALPHA_MODES.NPM })],
])('%s is refused, and the textures go back', (what, build) => {
  const compositor = createTestCompositor()
  // The plain box comes first, so drawing has already begun and a texture has been taken when the
  // refusal is thrown.
  expect(() => replayed(compositor, groupOf(box(0), build()))).toThrow(
    `Text piece not replayable: ${what}`,
  )
  expect(texturesOnLoan(compositor)).toBe(0)
})
