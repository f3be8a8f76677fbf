/*
 * Draws sheets of sample texts and compares each with a stored screenshot. A scene becomes a text
 * object, is rendered through the compositor into a pooled texture and is read back as pixels.
 * Those pixels are mixed with a slate background and placed in the middle of a cell on a
 * two-column canvas. Fonts and the tile picture are set up once before all sheets, because the
 * scenes refer to them by name.
 */
import { beforeAll, expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'

import {
  acquireTexture,
  clearTexture,
  type Compositor,
  releaseTexture,
} from '../../compositor/index.ts'
import {
  createTestCompositor,
  inVisualPass,
  pictureOf,
  pixelAt,
  readTexture,
} from '../../compositor/testing/index.ts'
import { type BackgroundLayer, registerBackgroundPicture } from '../backgrounds/index.ts'
import { TextRaster } from '../raster/index.ts'
import type { RichTextObject, RichTextObjectOptions, RichTextStyleOptions } from './index.ts'
import { createTestText, loadTestFamilies } from './testing/test-text.ts'

/**
 * Spread as the arguments of `createTestText`, so the order has to match its parameters.
 */
type Scene = [text: string, style: RichTextStyleOptions, options?: Partial<RichTextObjectOptions>]

const CELL = { width: 200, height: 120 }
const padding = [0.1, 0.25, 0.1, 0.25] as const

/**
 * The ids are left out, as each scene sets its own. One run in the text effects picks the marker
 * by its index 2, so a look inserted before it changes that picture too.
 */
const LOOKS: Omit<BackgroundLayer, 'id'>[] = [
  {
    kind: 'shape',
    box: { padding, radius: 0.3 },
    fill: { color: '#d6336c' },
    stroke: { color: '#ffffff', width: 0.06, align: 'outer' },
    shadows: [{ color: '#000000', offset: [0.1, 0.15], blur: 0.2, opacity: 0.6 }],
  },
  { kind: 'radial-glow', glow: { color: '#22b8cf', radius: 0.7, strength: 1.5 } },
  {
    kind: 'marker',
    box: { padding },
    fill: { color: '#f08c00', opacity: 0.7 },
    marker: { passes: 2 },
    seed: 5,
  },
  { kind: 'sketch', stroke: { color: '#ff6b6b', width: 0.07 }, sketch: { front: ['b'] }, seed: 3 },
  { kind: 'frame', box: { padding, radius: 0.15 }, stroke: { color: '#69db7c', width: 0.07 } },
]

/**
 * The box is merged a second time after the layer, or a layer with a box of its own would lose the
 * default padding. The pill keeps that padding; the circle replaces it.
 */
const shape = (layer: Partial<BackgroundLayer>): Scene => [
  'Shape',
  {
    fontSize: 32,
    background: [{ id: 'a', kind: 'shape', ...layer, box: { padding, ...layer.box } }],
  },
]
const stops = [
  { offset: 0, color: '#ff0066' },
  { offset: 1, color: '#3366ff' },
]
/**
 * Word boxes get 0.5 em of extra space, 12 pixels at this font size, to set neighbours apart. The
 * target comes after the look's own box values and so wins over them.
 */
const looksAround = (target: 'block' | 'line' | 'word'): Scene[] =>
  LOOKS.map((look) => [
    'Say it\nout loud',
    {
      fontSize: 24,
      lineHeight: 1.6,
      wordSpacing: target === 'word' ? 0.5 : 0,
      align: 'center',
      background: [{ ...look, id: 'a', box: { ...look.box, target } }],
    },
  ])
/**
 * Scenes that want a thinner stroke set the thickness after spreading this, since the later key
 * wins.
 */
const STROKE = { stroke: '#000000', strokeThickness: 8 }
const SHADOW = { dropShadow: true, dropShadowDistance: 6, dropShadowBlur: 3, dropShadowAngle: 1 }
const GRADIENT = {
  fill: ['#ffe066', '#f03e3e'],
  fillGradientStops: [0, 1],
  fontSize: 32,
  fontWeight: 700,
}

/**
 * Each key is both the test name and the screenshot name, so renaming one asks for a new reference
 * picture. Ten scenes fill the five rows of the viewport; a longer sheet would reach beyond it.
 */
const SHEETS: Record<string, Scene[]> = {
  'looks-around-the-block': looksAround('block'),
  'looks-around-lines-and-words': [...looksAround('line'), ...looksAround('word')],
  'shapes-and-pictures': [
    shape({
      box: { shape: 'tape', rotation: -4 },
      fill: { color: '#b08968' },
      stroke: { color: '#ffe066', width: 0.1, align: 'outer' },
    }),
    shape({
      box: { shape: 'pill' },
      fill: { gradient: { angle: 90, stops } },
      glow: { color: '#66d9e8', radius: 0.4, strength: 3 },
    }),
    shape({
      box: { shape: 'circle', padding: [0, -0.2, 0, -0.2] },
      fill: { gradient: { angle: 180, stops } },
      shadows: [{ color: '#000000', blur: 0.15 }],
    }),
    shape({
      box: { shape: 'oval' },
      fill: {
        gradient: {
          angle: 0,
          shape: 'radial',
          stops,
          opacityStops: [
            { offset: 0.4, alpha: 1 },
            { offset: 1, alpha: 0 },
          ],
        },
      },
    }),
    shape({ fill: { textureUrl: 'tile', textureScale: 0.75 } }),
    shape({ fill: { textureUrl: 'tile', textureFit: 'stretch', slice: [6, 6, 6, 6] } }),
    shape({ box: { crop: { y: [0.55, 1] }, rotation: 5 }, fill: { color: '#7048e8' } }),
    [
      'Box',
      {
        backgroundColor: '#000000',
        backgroundOpacity: 0.6,
        boxPadding: [6, 16, 6, 16],
        borderRadius: 12,
      },
    ],
  ],
  'text-effects': [
    ['AVATAR', { ...STROKE, fontWeight: 700, letterSpacing: -0.04 }],
    ['Shadow', { ...SHADOW, dropShadowStrength: 2.5, textDecoration: 'underline' }],
    ['Glow', { glow: true, glowColor: '#f06595', glowRadius: 0.4, glowStrength: 3 }],
    ['Éjfy ff', { fontFamily: 'Pacifico', fontStyle: 'italic', ...STROKE }],
    ['Top to\nbottom', { ...GRADIENT, ...STROKE, strokeThickness: 4 }],
    ['Left to\nright side', { ...GRADIENT, fillGradientAngle: 90 }, { renderMode: 'word' }],
    ['From the\ncentre out', { ...GRADIENT, fillGradientShape: 'radial', align: 'center' }],
    [
      'straße',
      { fill: '#00000000', stroke: '#ffffff', strokeThickness: 2, textTransform: 'uppercase' },
      { neutralFill: true },
    ],
    [
      'one two six',
      { fontSize: 22, textDecoration: 'underline' },
      {
        styleRuns: [
          { start: 0, end: 4, style: {} },
          {
            start: 4,
            end: 7,
            style: { fontSize: 40, fill: '#ffd43b', ...STROKE, ...SHADOW, strokeThickness: 4 },
          },
          {
            start: 7,
            end: 11,
            style: { textDecoration: 'line-through', background: [{ ...LOOKS[2]!, id: 'a' }] },
          },
        ],
      },
    ],
    ['नमस्ते e\u0301a\u030a', { fontSize: 34, ...STROKE, strokeThickness: 4 }],
  ],
  scripts: [
    ['น้ำผึ้งที่นี่', { fontFamily: 'Kanit', ...STROKE, strokeThickness: 4 }],
    ['Việt Ёжик', { fontFamily: 'Roboto', fontSize: 34, ...STROKE, strokeThickness: 4 }],
    ['字幕 かな', { fontSize: 34, ...STROKE, strokeThickness: 4 }],
    // The emoji font has drawn these alike for years.
    ['🐻‍❄️🇵🇹👶🏽', { ...SHADOW }],
  ],
}

const tile = new OffscreenCanvas(24, 24)

// Text must not be created before this is done: the families have to be loaded and the measure
// caches emptied first. The tile is a blue square inside a yellow edge of 4 pixels, which shows
// how slicing and stretching treat the border.
beforeAll(async () => {
  await loadTestFamilies('Poppins', 'Pacifico', 'Kanit', 'Roboto')
  const context = tile.getContext('2d')!
  context.fillStyle = '#fab005'
  context.fillRect(0, 0, 24, 24)
  context.fillStyle = '#1864ab'
  context.fillRect(4, 4, 16, 16)
  registerBackgroundPicture('tile', tile)
})

function rasterOf(compositor: Compositor, sprite: RichTextObject) {
  return inVisualPass(compositor, () => {
    const plan = TextRaster(compositor, { sprite, bounds: sprite.getLocalBounds() })
    const target = acquireTexture(compositor.texturePool, plan.width, plan.height)
    // A texture from the pool may still hold what was drawn into it earlier.
    clearTexture(compositor, target)
    plan.render(target)
    // Read before the release, after which the pool may hand the texture to someone else.
    const picture = readTexture(compositor, target, 'drawn')
    releaseTexture(compositor.texturePool, target)
    // Mixes the picture with the slate here, because `putImageData` replaces pixels instead of
    // blending them. Colours count as already multiplied by their alpha: a red of 128 at alpha 128
    // gives 128 + 72 * (1 - 128 / 255), about 164. The alpha channel uses the same sum with 255
    // and always comes out opaque.
    const onSlate = pictureOf(picture.width, picture.height, (x, y) => {
      const pixel = pixelAt(picture, x, y)
      return [72, 84, 104, 255].map(
        (slate, channel) => pixel[channel]! + slate * (1 - pixel[3]! / 255),
      )
    })
    return new ImageData(onSlate.data, onSlate.width)
  })
}

test.each(Object.entries(SHEETS))('%s', async (name, scenes) => {
  // Room for the tallest sheet, two cells wide and five high.
  await page.viewport(2 * CELL.width, 5 * CELL.height)
  const compositor = createTestCompositor()
  const sheet = document.body.appendChild(document.createElement('canvas'))
  onTestFinished(() => sheet.remove())
  // Pinned to the corner, so that page margins do not shift it.
  sheet.style.cssText = 'position: fixed; left: 0; top: 0'
  sheet.width = 2 * CELL.width
  // An odd number of scenes leaves the last cell empty: five need three rows, 360 pixels.
  sheet.height = Math.ceil(scenes.length / 2) * CELL.height
  const context = sheet.getContext('2d')!
  // The same slate as in `rasterOf`; otherwise every picture would stand out as a rectangle.
  context.fillStyle = 'rgb(72, 84, 104)'
  context.fillRect(0, 0, sheet.width, sheet.height)
  scenes.forEach((scene, index) => {
    const image = rasterOf(compositor, createTestText(...scene))
    // Scene 3 falls into the second column and second row, whose corner is at 200, 120. A picture
    // 150 wide then starts at 225. Half pixels are cut off by `putImageData`, and a picture larger
    // than its cell would overwrite its neighbours.
    const left = (index % 2) * CELL.width + (CELL.width - image.width) / 2
    context.putImageData(image, left, (index >> 1) * CELL.height + (CELL.height - image.height) / 2)
  })
  // Small differences in antialiasing pass: up to 20 pixels may deviate beyond the colour
  // threshold.
  await expect(sheet).toMatchScreenshot(name, {
    timeout: 50_000,
    comparatorName: 'pixelmatch',
    comparatorOptions: { threshold: 0.1, allowedMismatchedPixels: 20 },
  })
})
