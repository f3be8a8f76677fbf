/*
 * Checks in a real browser how background layers are drawn, by reading display objects, geometry
 * and canvas pixels. Most tests draw one layer through a shared helper over a text of 100 by 40
 * pixels with a font size of 20, so the expected numbers follow from those sizes. Some draw a
 * second time to see which textures are kept, replaced or freed.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import { type Container, Graphics, type Sprite } from '../../../scene-graph/index.ts'
import {
  type BackgroundLayer,
  type BackgroundPose,
  RESTING_BACKGROUND_POSE,
} from '../background-layer.ts'
import { backgroundFillId, beginBackgroundFill } from './background-fills.ts'
import { CanvasTextureCache } from './canvas-texture-cache.ts'
import { TextBackgroundGraphics } from './text-background-graphics.ts'

const TEXT = { textBounds: { x: 0, y: 0, width: 100, height: 40 }, fontSizePx: 20 }

/**
 * Draws a red shape unless the given layer overrides it, and destroys the graphics when the test
 * ends. The returned draw function repeats the same layer, optionally for another text.
 */
function drawn(layer: Partial<BackgroundLayer>, onPictureArrived = () => {}) {
  const graphics = new TextBackgroundGraphics(onPictureArrived)
  onTestFinished(() => graphics.destroy())
  const draw = (request = TEXT) => {
    graphics.draw({
      ...request,
      spec: [{ id: 'a', kind: 'shape', fill: { color: '#ff0000' }, ...layer }],
    })
    return graphics.view.children[0] as Container
  }
  return { graphics, draw, group: draw() }
}

/**
 * Fills in the resting pose, so a test names only what differs from it.
 */
const posed = (pose: Partial<BackgroundPose>) => ({
  animation: { state: { ...RESTING_BACKGROUND_POSE, ...pose } },
})

test('a pose moves its layer, and a reveal shows only what the crop leaves', () => {
  const pose = posed({
    offsetEm: [1, 0],
    rotation: 10,
    alpha: 0.5,
    reveal: { direction: 'center', fraction: 0.5 },
  })
  const { group } = drawn({ ...pose, box: { rotation: 5, crop: { x: [0, 0.4] } } })
  // The pivot is the centre, 50 and 20, and one em adds 20 to x. The layer's own 5 degrees and the
  // pose's 10 add up to 15.
  expect([group.x, group.y, Math.round(group.angle), group.alpha]).toEqual([70, 20, 15, 0.5])
  // Half revealed from the centre spans 25 to 75, and the crop leaves 0 to 40. Together they show
  // 25 to 40, which is 15 wide.
  expect((group.mask as Graphics).geometry.graphicsData[0]!.shape).toMatchObject({
    x: 25,
    width: 15,
    height: 40,
  })
})

test('a sketch is drawn up to its progress', () => {
  const frontLines = (progress: number) => {
    const { graphics } = drawn({ kind: 'sketch', sketch: { front: ['b'] }, ...posed({ progress }) })
    const front = (graphics.frontView.children[0] as Container).children[0] as Graphics
    // The last line is still open after drawing and is counted only once it is finished.
    front.finishPoly()
    return front.geometry.graphicsData.length
  }
  // The front part is passed more than once: nothing of it is drawn at 0.1, one line at 0.5 and
  // two at the end.
  expect([0.1, 0.5, 1].map(frontLines)).toEqual([0, 1, 2])
})

test('a shadow spares its shape, is painted once for a size and stays small for any size', () => {
  const { group, draw } = drawn({ shadows: [{ color: '#000000', offset: [0.1, 0.1] }] })
  const textureIn = ({ children }: Container) => (children[0] as Sprite).texture
  const texture = textureIn(group)
  const canvas = (texture.baseTexture.resource as unknown as { source: HTMLCanvasElement }).source
  const alphaAt = (x: number, y: number) =>
    canvas.getContext('2d')!.getImageData(x, y, 1, 1).data[3]
  // An offset of 0.1 em is 2 pixels, so the canvas grows to 102 by 42. The point at 50, 20 lies
  // within the shape and is cut out, while 101, 41 is reached by the shadow alone.
  expect([canvas.width, canvas.height, alphaAt(50, 20), alphaAt(101, 41)]).toEqual([
    102, 42, 0, 255,
  ])
  // Drawing the same size again has to return the very same texture.
  expect(textureIn(draw())).toBe(texture)

  const huge = draw({ textBounds: { x: 0, y: 0, width: 20_000, height: 9000 }, fontSizePx: 9000 })
  // The limit is 2048, with one pixel to spare because canvas sizes are rounded up.
  expect(textureIn(huge).width).toBeLessThanOrEqual(2049)
  // The new size has replaced the first painting, and freeing a canvas sets its width to 0.
  expect(canvas.width).toBe(0)
})

test('a hard edge between two colours stays hard when the gradient also fades', () => {
  const stops = [
    { offset: 0.5, color: '#ff0000' },
    { offset: 0.5, color: '#0000ff' },
  ]
  const opacityStops = [
    { offset: 0, alpha: 1 },
    { offset: 1, alpha: 0 },
  ]
  const { group } = drawn({ fill: { gradient: { angle: 90, stops, opacityStops } } })
  const { texture } = (group.children[0] as Graphics).geometry.graphicsData[0]!.fillStyle
  const { source } = texture.baseTexture.resource as unknown as { source: HTMLCanvasElement }
  // Pixel 52 has its centre at 52.5 of 100, just past the edge at 0.5, so it must be pure blue
  // without any red. The fade leaves it an alpha of 1 - 0.525 = 0.475.
  const [red, , blue, alpha] = source.getContext('2d')!.getImageData(52, 20, 1, 1).data
  expect(red).toBe(0)
  expect(blue).toBeGreaterThan(250)
  expect(alpha).toBeCloseTo(255 * 0.475, -1)
})

test('no box takes away the gradient of another that shares its id or nearly its size', () => {
  const gradient = { angle: 90, stops: [{ offset: 0, color: '#ff0000' }] }
  const layer = { id: 'a', kind: 'shape', fill: { gradient } } as const
  const { graphics } = drawn({})
  // Both layers have the id a, but the padding of one em makes the second box larger, so their
  // gradients need separate canvases.
  graphics.draw({ ...TEXT, spec: [layer, { ...layer, box: { padding: [1, 1, 1, 1] } }] })
  const layers = graphics.view.children.map((group) => (group as Container).children[0] as Graphics)

  const fills = new CanvasTextureCache()
  onTestFinished(() => fills.destroy())
  // Both widths round to 600 and the height to 100, so the two boxes share one fill id. Their
  // canvas sizes must agree as well, or the second fill would free the texture of the first.
  const boxes = [600.4, 599.6].map((width) => {
    const rect = { x: 0, y: 0, width, height: 100.2 }
    const box = new Graphics()
    beginBackgroundFill(box, { gradient }, rect, fills, backgroundFillId('word', rect))
    return box.drawRect(0, 0, width, 100)
  })
  for (const { geometry } of [...layers, ...boxes]) {
    // A destroyed texture is no longer valid, which would show that a later fill took it away.
    expect(geometry.graphicsData[0]!.fillStyle.texture.valid).toBe(true)
  }
})

test('the fill colour stands in until a picture has arrived from its address', async () => {
  const arrived = vi.fn()
  // A data address holds a real picture of 7 by 7 pixels that still has to be loaded, without a
  // server.
  const textureUrl = Object.assign(document.createElement('canvas'), {
    width: 7,
    height: 7,
  }).toDataURL()
  const { group, draw } = drawn({ fill: { color: '#ff0000', textureUrl } }, arrived)
  const fillOf = ({ children }: Container) =>
    (children[0] as Graphics).geometry.graphicsData[0]!.fillStyle
  // Loading is not instant, so the first drawing has only the colour.
  expect(fillOf(group).color).toBe(0xff0000)
  await expect.poll(() => arrived).toHaveBeenCalledOnce()
  // The callback here is a mere spy, so the picture shows only after the test draws again.
  expect(fillOf(draw()).texture.width).toBe(7)
})
