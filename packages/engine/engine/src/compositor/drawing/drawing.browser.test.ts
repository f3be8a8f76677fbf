/*
 * Browser tests that draw with the compositor, read the pixels back and compare them with a
 * picture made another way: by a 2D canvas, or by plain arithmetic on pixels. The sources are
 * small synthetic pictures whose colours depend on position, so a wrong offset, turn or row order
 * shows up as a wrong colour. Each test creates its own compositor. Some also count the pooled
 * textures still on loan, to show that intermediate ones were given back.
 */
import { expect, test } from 'vitest'

import { renderComposite } from '../caches/composites.ts'
import { acquireTexture } from '../caches/texture-pool.ts'
import { drawPaint } from '../paint/draw-paint.ts'
import { buildPassProgram } from '../shaders/pass-program.ts'
import { FRAGMENT_HEAD } from '../shaders/quad-sources.ts'
import {
  canvasPicture,
  createTestCompositor,
  expectSamePicture,
  pictureOf,
  pixelAt,
  readCanvas,
  readTexture,
  roughnessOf,
  textureOf,
  texturesOnLoan,
  upsideDown,
} from '../testing/index.ts'
import type { Picture } from '../testing/index.ts'
import { blurTexture } from './blur-texture.ts'
import { displayTreeProjection } from './display-tree-projection.ts'
import { drawQuad, presentTexture } from './draw-quad.ts'
import { drawSceneBlur } from './draw-scene-blur.ts'
import type { DrawQuadOptions } from './quad-options.ts'
import { clearTexture } from './targets.ts'

/**
 * Red rises and blue falls from left to right while green rises downwards, so mirroring or
 * flipping changes the picture. The values stay within a byte: red runs from 40 to 199, green from
 * 0 to 178, blue from 200 to 41.
 */
const RAMP = pictureOf(160, 90, (x, y) => [40 + x, 2 * y, 200 - x, 255])
/**
 * Differs from the ramp nearly everywhere and is opaque, so blending has a known colour beneath
 * it.
 */
const GROUND = pictureOf(160, 90, (x, y) => [220 - y, 60 + x, 10, 255])

const imageOf = ({ data, width, height }: Picture): OffscreenCanvas => {
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d')!.putImageData(new ImageData(data, width, height), 0, 0)
  return canvas
}

type Context = OffscreenCanvasRenderingContext2D
/**
 * `x` and `y` are the centre, as in the quad options: the box spans 30 to 110 across and 15 to 65
 * down.
 */
const BOX = { x: 70, y: 40, width: 80, height: 50 }
const inBox = (context: Context, prepare: () => void): void => {
  context.translate(BOX.x, BOX.y)
  // Runs after the move to the centre, so a turn, mirroring or skew happens about the middle of
  // the box. The image is then drawn from -40, -25, half its size back.
  prepare()
  context.drawImage(imageOf(RAMP), -40, -25, 80, 50)
}
const blended = (operation: GlobalCompositeOperation) => (context: Context) => {
  context.globalCompositeOperation = operation
  context.globalAlpha = 0.6
  context.drawImage(imageOf(RAMP), 0, 0)
}

/**
 * Each row holds the test's name, the quad options, and the canvas calls that should give the same
 * picture.
 */
const LIKE_A_CANVAS: [string, DrawQuadOptions, (context: Context) => void][] = [
  ['turned clockwise', { ...BOX, rotation: 0.5 }, (c) => inBox(c, () => c.rotate(0.5))],
  ['mirrored', { ...BOX, reflectX: true }, (c) => inBox(c, () => c.scale(-1, 1))],
  ['upside down', { ...BOX, flipY: true }, (c) => inBox(c, () => c.scale(1, -1))],
  [
    'skewed',
    { ...BOX, skewX: 0.4, skewY: 0.2 },
    (c) =>
      inBox(c, () => c.transform(Math.cos(0.2), Math.sin(0.2), Math.sin(0.4), Math.cos(0.4), 0, 0)),
  ],
  [
    'in units, within a clip',
    { units: 2, clip: { x: 10, y: 5, width: 30, height: 20 } },
    (c) => c.drawImage(imageOf(RAMP), 20, 10, 60, 40, 20, 10, 60, 40),
  ],
  [
    'through a window',
    { sourceWindow: { x: 0.5, y: 0.2, width: 0.5, height: 0.4 } },
    (c) => c.drawImage(imageOf(RAMP), 80, 18, 80, 36, 0, 0, 160, 90),
  ],
  [
    'by the corners of a sprite',
    {
      sceneQuad: {
        corners: [30, 15, 110, 15, 110, 65, 30, 65],
        projection: displayTreeProjection({ x: 0, y: 0, width: 160, height: 90 }, true),
      },
    },
    (c) => inBox(c, () => undefined),
  ],
  ['translucent', { opacity: 0.6 }, blended('source-over')],
  ['added', { opacity: 0.6, blend: 'add' }, blended('lighter')],
  ['screened', { opacity: 0.6, blend: 'screen' }, blended('screen')],
  ['multiplied', { opacity: 0.6, blend: 'multiply' }, blended('multiply')],
  ['in place of what was there', { opacity: 0.6, blend: false }, blended('copy')],
]

test.each(LIKE_A_CANVAS)('a quad drawn %s looks as on a 2D canvas', (_, options, draw) => {
  const compositor = createTestCompositor()
  // The ground fills the canvas first, so the second draw is judged both where it covers and where
  // it leaves the ground alone.
  drawQuad(compositor, textureOf(compositor, GROUND))
  drawQuad(compositor, textureOf(compositor, RAMP), options)
  const expected = canvasPicture(160, 90, (context) => {
    context.drawImage(imageOf(GROUND), 0, 0)
    draw(context)
  })
  // The two rasterisers may round colours and cover edge pixels differently, hence the tolerance
  // and the skipped edges.
  expectSamePicture(readCanvas(compositor), expected, { tolerance: 4, skipEdges: true })
})

test('a draw into a texture turns the rows over, and presenting lays it upright on black', () => {
  const compositor = createTestCompositor()
  const drawn = renderComposite(compositor, 160, 90, (target) => {
    drawQuad(compositor, textureOf(compositor, RAMP), { target })
    const clip = { x: 0, y: 0, width: 10, height: 10 }
    // With opacity 0 the quad adds nothing, so this tests that `clear` empties the 10 x 10 clip
    // and leaves the rest of the ramp.
    drawQuad(compositor, textureOf(compositor, RAMP), { target, clip, clear: true, opacity: 0 })
  })
  // Drawing put the top edge into the last rows, so the picture is turned over before the pixel
  // near its top left corner is looked up.
  expect(pixelAt(upsideDown(readTexture(compositor, drawn, 'uploaded')), 5, 5)).toEqual([
    0, 0, 0, 0,
  ])
  // Narrowed on purpose: the comparison at 160 pixels succeeds only if presenting applies
  // `outputWidth`.
  compositor.canvas.width = 1
  presentTexture(compositor, drawn, { flipY: true, outputWidth: 160 })
  // The emptied corner was transparent in the texture but must be opaque black on the canvas. The
  // other pixels must match exactly.
  expectSamePicture(
    readCanvas(compositor),
    pictureOf(160, 90, (x, y) => (x < 10 && y < 10 ? [0, 0, 0, 255] : pixelAt(RAMP, x, y))),
    { tolerance: 0 },
  )
})

// The mask's first rows lie at the top when `flipY` and `maskFlipY` agree, and at the bottom when
// they differ. An absent `maskFlipY` follows `flipY`, so the first and third cases agree.
test.each([
  [{}, 'top'],
  [{ maskFlipY: true }, 'bottom'],
  [{ flipY: true }, 'top'],
  [{ flipY: true, maskFlipY: false }, 'bottom'],
])('with %o the first rows of a mask lie at the %s', (options, half) => {
  const compositor = createTestCompositor()
  // Opaque in rows 0 to 44 and transparent in rows 45 to 89; only alpha matters to a mask.
  const topHalf = pictureOf(2, 90, (_, y) => [0, 0, 0, y < 45 ? 255 : 0])
  const white = pictureOf(1, 1, () => [255, 255, 255, 255])
  const mask = textureOf(compositor, topHalf)
  drawQuad(compositor, textureOf(compositor, white), { ...options, mask })
  const shown = readCanvas(compositor)
  // Rows 10 and 80 lie on either side of the middle, so one must be covered and the other empty.
  expect([pixelAt(shown, 80, 10)[3], pixelAt(shown, 80, 80)[3]]).toEqual(
    half === 'top' ? [255, 0] : [0, 255],
  )
})

/**
 * Scales a texture by an integer and by the second entry of a list, so a wrong value in either
 * changes the brightness.
 */
const MIXER = `${FRAGMENT_HEAD}
uniform sampler2D u_other;
uniform int u_count;
uniform float u_shares[2];
void main() { outColor = texture(u_other, v_uv) * float(u_count) * u_shares[1]; }`

test('a shader takes numbers, lists and textures, and misuse is refused', () => {
  const compositor = createTestCompositor()
  const shader = buildPassProgram(compositor, MIXER)
  const target = acquireTexture(compositor.texturePool, 160, 90)
  const other = textureOf(compositor, RAMP)
  // 4 times 0.25 is 1, so the output must equal the ramp. The list goes by the name `u_shares[0]`;
  // plain `u_shares` is among the refused names below.
  const uniforms = { u_count: 4, 'u_shares[0]': [0, 0.25] }
  drawQuad(compositor, undefined, { target, shader, uniforms, textures: { u_other: other } })
  expectSamePicture(readTexture(compositor, target, 'drawn'), RAMP)

  const misuses: [DrawQuadOptions, string][] = [
    [{ target: other }, 'Draw cannot sample its output texture'],
    [{ target, mask: target }, 'Mask cannot sample its output texture'],
    [{ target, shader, textures: { u_other: target } }, 'Shader cannot sample its output texture'],
    [{ shader, mask: target }, 'Apply a mask as a separate source pass after a custom shader'],
    [{ shader, uniforms: { u_shares: [1] } }, 'Unknown shader uniform u_shares'],
    [{ shader, uniforms: { u_count: [1] } }, 'Unsupported shader uniform type for u_count: 5124'],
    [{ shader, textures: { u_count: target } }, 'Unknown shader sampler u_count'],
  ]
  // `other` is the source each time, which is why naming it as the target is already a feedback
  // error in the first case.
  for (const [options, message] of misuses) {
    expect(() => drawQuad(compositor, other, options)).toThrow(message)
  }
  expect(() => drawQuad(compositor, undefined)).toThrow('Draw without a source needs a shader')
})

test('a texture that an earlier draw read can be painted into', () => {
  const compositor = createTestCompositor()
  const size = { width: 160, height: 90 }
  const target = textureOf(compositor, RAMP)
  drawPaint(compositor, '#fff', {}, { ...size, mask: textureOf(compositor, GROUND) })
  const shader = buildPassProgram(compositor, MIXER)
  // This reads `target` through a sampler, and the next paint writes to it. WebGL rejects a draw
  // whose program samples the texture it renders into, so a binding left over from here could make
  // that paint fail.
  drawQuad(compositor, undefined, { shader, textures: { u_other: target } })
  drawPaint(compositor, '#00ff00', {}, { ...size, target })
  expect(pixelAt(readTexture(compositor, target, 'drawn'), 9, 9)).toEqual([0, 255, 0, 255])
})

/**
 * A block 14 pixels wide and 10 high, off centre in both directions. With its rows turned over it
 * would lie in rows 40 to 49 instead of 14 to 23, so a blur that flips the picture is noticed.
 */
const BLOCK = pictureOf(64, 64, (x, y) =>
  x >= 20 && x < 34 && y >= 14 && y < 24 ? [255, 128, 0, 255] : [0, 0, 0, 0],
)

/** A kernel with taps a whole number of pixels apart, so many times across and then down. */
const convolved = (picture: Picture, weights: number[], spacing: number, times = 1): Picture => {
  const total = weights.reduce((sum, weight) => sum + weight)
  // Taps beyond the border read the nearest edge pixel, as a clamped texture does.
  const inside = (value: number): number => Math.min(63, Math.max(0, value))
  const along = (source: Picture, dx: number, dy: number): Picture =>
    pictureOf(64, 64, (x, y) =>
      [0, 1, 2, 3].map((channel) =>
        weights.reduce((sum, weight, tap) => {
          // Centres the taps on the pixel: five weights at spacing 2 give offsets -4, -2, 0, 2 and
          // 4.
          const offset = (tap - (weights.length - 1) / 2) * spacing
          const pixel = pixelAt(source, inside(x + dx * offset), inside(y + dy * offset))
          // Dividing by the total means the weights need not add up to 1.
          return sum + (pixel[channel]! * weight) / total
        }, 0),
      ),
    )
  let result = picture
  for (let pass = 0; pass < 2 * times; pass += 1) {
    result = pass < times ? along(result, 1, 0) : along(result, 0, 1)
  }
  return result
}

// Reach times spacing is the radius of 12 in both cases: 6 taps to a side, 2 pixels apart, or 12
// taps, 1 pixel apart.
test.each([
  ['gaussian9', 6, 2.6, 2],
  ['gaussian25', 12, 6, 1],
] as const)('%s reaches its radius and keeps the row order', (kind, reach, sigma, spacing) => {
  const compositor = createTestCompositor()
  const weights = Array.from({ length: 2 * reach + 1 }, (_, tap) =>
    Math.exp(-((tap - reach) ** 2) / (2 * sigma ** 2)),
  )
  const blurred = blurTexture(compositor, textureOf(compositor, BLOCK), 12, kind)
  expectSamePicture(
    readTexture(compositor, blurred, 'uploaded'),
    convolved(BLOCK, weights, spacing),
  )
  // The one texture on loan is the returned result; the intermediate ones must be back in the
  // pool.
  expect(texturesOnLoan(compositor)).toBe(1)
})

test('a piece of a scene is blurred in its own place', () => {
  const compositor = createTestCompositor()
  const target = textureOf(compositor, RAMP)
  // Empties the ramp, so pixels outside the blurred piece are expected to be transparent.
  clearTexture(compositor, target)
  // 80 x 45 units over 160 x 90 pixels makes 2 pixels a unit, after a shift of 100 units to the
  // right. The region at x -90, y 5 thus starts at pixel 20, 10 and covers 50 x 40 pixels.
  const projection = displayTreeProjection({ x: 0, y: 0, width: 80, height: 45 }, true, [100, 0])
  const region = { x: -90, y: 5, width: 25, height: 20 }
  drawSceneBlur(compositor, textureOf(compositor, BLOCK), region, target, projection, 1, 1, 2)
  // A strength of 1 unit at scale 2 puts the taps 2 pixels apart.
  const piece = convolved(BLOCK, [0.153388, 0.221461, 0.250301, 0.221461, 0.153388], 2)
  expectSamePicture(
    readTexture(compositor, target, 'drawn'),
    pictureOf(160, 90, (x, y) =>
      x >= 20 && x < 70 && y >= 10 && y < 50 ? pixelAt(piece, x - 20, y - 10) : [0, 0, 0, 0],
    ),
    { tolerance: 2 },
  )
  // The spare texture has gone back, and the source was never on loan from the pool.
  expect(texturesOnLoan(compositor)).toBe(0)
})

test('a wide blur leaves no grid', () => {
  const compositor = createTestCompositor()
  const area = { x: 0, y: 0, width: 64, height: 64 }
  const target = textureOf(compositor, BLOCK)
  clearTexture(compositor, target)
  const projection = displayTreeProjection(area, true)
  // The strength of 20 is spread over 4 passes in each direction; taps too far apart would leave
  // visible copies of the block.
  drawSceneBlur(compositor, textureOf(compositor, BLOCK), area, target, projection, 20, 4, 1)
  const blurred = blurTexture(compositor, textureOf(compositor, BLOCK), 30)
  expect(roughnessOf(readTexture(compositor, target, 'drawn'), 19)).toBeLessThan(1.5)
  expect(roughnessOf(readTexture(compositor, blurred, 'uploaded'), 19)).toBeLessThan(1.5)
  // Only the result of `blurTexture` is still held; the scene blur keeps nothing.
  expect(texturesOnLoan(compositor)).toBe(1)
})
