/*
 * Draws effects and colour look-ups on a real compositor and compares the pixels with the source,
 * with formulas worked out on the CPU or with pictures made by ffmpeg. Each test makes its own
 * compositor, usually through a stage whose helpers upload the input, draw, read the result and
 * give it back. Tolerances are in channel levels and allow for rounding on the way.
 */
import { expect, test } from 'vitest'

import { type CompositorTexture, releaseTexture, shaderProgramFor } from '../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  type Picture,
  pictureOf,
  pixelAt,
  readTexture,
  roughnessOf,
  textureOf,
  texturesOnLoan,
} from '../compositor/testing/index.ts'
import { toGlslEs3 } from '../shader-dialect/index.ts'
import { CLIP_FILTERS, EFFECT_PRESETS } from './catalogue/index.ts'
import { applyColourLookup, applyEffectChain, type EffectValues } from './index.ts'
import { effectFormulas } from './testing/effect-formulas.ts'
import {
  computedPicture,
  ffmpegPicture,
  HEIGHT,
  samplerOf,
  wavyPicture,
  WIDTH,
} from './testing/index.ts'

const SOURCE = wavyPicture(2)
const DISPLAY = { width: WIDTH, height: HEIGHT }
const TYPES = [...EFFECT_PRESETS.map(({ id }) => id), 'halo_effect', 'background_blur']

const createStage = () => {
  const compositor = createTestCompositor()
  // Releases the result before counting, so each successful draw is also a check that the chain
  // left no intermediate on loan.
  const take = (result: CompositorTexture): Picture => {
    const picture = readTexture(compositor, result, 'uploaded')
    releaseTexture(compositor.texturePool, result)
    expect(texturesOnLoan(compositor)).toBe(0)
    return picture
  }
  const draw = (
    type: string,
    values: EffectValues = {},
    { source = SOURCE, seconds = 1.3, scale = 1, display = DISPLAY } = {},
  ) =>
    take(
      applyEffectChain(
        compositor,
        compositor.shaderCatalogue,
        textureOf(compositor, source),
        type,
        values,
        seconds,
        display,
        undefined,
        scale,
      ),
    )
  const lookUp = (source: Picture, table: Picture, intensity: number) =>
    take(
      applyColourLookup(
        compositor,
        textureOf(compositor, source),
        textureOf(compositor, table),
        intensity,
      ),
    )
  return { compositor, draw, lookUp }
}

test(
  'every effect changes a cut-out, the same way each time, and leaves no colour above alpha',
  { timeout: 180_000 },
  () => {
    const { draw } = createStage()
    // A disc of radius 38, opaque on its left and half transparent on its right. Colour is
    // multiplied by alpha as well, because the compositor's pictures hold premultiplied colour.
    const source = pictureOf(WIDTH, HEIGHT, (x, y) => {
      const alpha = Math.hypot(x - 70, y - 40) > 38 ? 0 : x < 70 ? 1 : 0.5
      return pixelAt(SOURCE, x, y).map((channel) => channel * alpha)
    })
    for (const type of TYPES) {
      const { data } = draw(type, {}, { source })
      // Compares exactly, without a tolerance, so even a change of one level counts.
      const isSame = (other: Picture) =>
        data.every((channel, index) => channel === other.data[index])
      // `none` is the one type that must leave the picture as it was.
      expect.soft(isSame(source), `${type} changes nothing`).toBe(type === 'none')
      expect.soft(isSame(draw(type, {}, { source })), `${type} repeats`).toBe(true)
      // `index | 3` is the alpha of the same pixel: channels 4 to 7 all give 7. Premultiplied
      // colour above its alpha would glow when blended, and one level is allowed for rounding.
      expect
        .soft(
          data.some((channel, index) => channel > data[index | 3]! + 1),
          `${type} glares`,
        )
        .toBe(false)
    }
  },
)

test('effects turned down to nothing give the picture back', () => {
  const { draw } = createStage()
  // One object turns down every listed type, whichever of the four keys its strength goes by.
  const off = { amount: 0, strength: 0, intensity: 0, blur_radius: 0 }
  for (const type of [
    'blur',
    'directional_blur',
    'glow',
    'noise',
    'shake',
    'glitch',
    'liquid_distortion',
    'background_blur',
  ]) {
    expectSamePicture(draw(type, off), SOURCE)
  }
})

test.each(['focus_blur', 'radial_blur', 'sharpen'])(
  '%s leaves no rim on a plain cut-out',
  (type) => {
    // With a single flat colour, mixing inside the shape changes nothing, so a difference can come
    // only from its border, where transparent neighbours could darken or lighten the edge.
    const source = pictureOf(WIDTH, HEIGHT, (x, y) =>
      x > 10 && y > 20 && y < 70 ? [200, 120, 60, 255] : [0, 0, 0, 0],
    )
    expectSamePicture(createStage().draw(type, {}, { source }), source)
  },
)

test.each(effectFormulas(SOURCE))('%s with %j follows its formula', (type, values, formula) => {
  expectSamePicture(createStage().draw(type, values), computedPicture(formula), { tolerance: 2 })
})

test.each([
  ['blur', { strength: 20 }],
  ['directional_blur', { amount: 60 }],
])('a strong %s shows neither copies nor a grid', (type, values) => {
  // A white block with hard edges shows widely spaced samples most clearly, as repeated outlines
  // instead of an even slope.
  const source = pictureOf(WIDTH, HEIGHT, (x, y) =>
    x > 60 && x < 100 && y > 20 && y < 70 ? [255, 255, 255, 255] : [0, 0, 0, 0],
  )
  expect(roughnessOf(createStage().draw(type, values, { source }), 45)).toBeLessThan(4)
})

test.each(['blur', 'focus_blur', 'rgb_split', 'mosaic'])(
  '%s looks the same at double scale',
  (type) => {
    const { draw } = createStage()
    // Twice the pixels at scale 2 cover the same display units, so strengths given in units must
    // reach equally far. The large result is sampled down to the normal size before the
    // comparison.
    const large = draw(type, {}, { source: wavyPicture(2, WIDTH * 2, HEIGHT * 2), scale: 2 })
    expectSamePicture(computedPicture(samplerOf(large)), draw(type), { tolerance: 5 })
  },
)

test('a blurred backdrop smaller than the display fades at its right edge only', () => {
  // The display is twice as wide and high as the picture, so the picture ends inside it. The first
  // column must stay opaque while the last one loses alpha.
  const picture = createStage().draw(
    'background_blur',
    {},
    { display: { width: 320, height: 180 } },
  )
  expect(pixelAt(picture, 0, 40)[3]).toBe(255)
  expect(pixelAt(picture, WIDTH - 1, 40)[3]).toBeLessThan(150)
})

test('the filters that no chain runs compile too', () => {
  const compositor = createTestCompositor()
  for (const { id, fragmentSrc, properties } of CLIP_FILTERS) {
    // The fresh map keeps programs compiled elsewhere from being reused, so each filter really
    // compiles here. The check on the parameters then shows that each property reached its program
    // as a uniform.
    const { parameters } = shaderProgramFor(compositor, new Map(), id, () => toGlslEs3(fragmentSrc))
    expect([...parameters.keys()]).toEqual(
      expect.arrayContaining(properties.map(({ name }) => name)),
    )
  }
})

test('a chain that fails gives every texture back', () => {
  const { compositor, draw } = createStage()
  expect(() => draw('sparkle')).toThrow('Unknown effect shader: sparkle')
  draw('vignette')
  // Drawing `vignette` first puts its program into the catalogue, and here it takes the place of
  // the last glow program. The glow then fails at its final pass, on the missing `bloomTexture`
  // sampler, after earlier passes have taken textures.
  compositor.shaderCatalogue.set('bloom-composite', compositor.shaderCatalogue.get('vignette')!)
  expect(() => draw('glow')).toThrow('Unknown shader sampler bloomTexture')
  expect(texturesOnLoan(compositor)).toBe(0)
})

test('a look-up table gives the look of the ffmpeg filter that made it', async () => {
  const look = 'colorchannelmixer=rr=0.3:rb=0.7:gg=0.6:bg=0.5:bb=0.4'
  // Builds the table that maps each colour to itself. The texel at X 130, Y 70 has red 2, green 6
  // and blue 2 + 8 * 1 = 10, each scaled by 255 / 63. Running the look over it records the look as
  // a table.
  const identity =
    "color=s=512x512,format=gbrp,geq=r='mod(X,64)*255/63':g='mod(Y,64)*255/63':b='(floor(X/64)+8*floor(Y/64))*255/63'"
  const picture = 'testsrc2=s=160x90,format=gbrp'
  const [table, source, expected] = await Promise.all([
    ffmpegPicture(`${identity},${look}`, 512, 512),
    ffmpegPicture(picture),
    ffmpegPicture(`${picture},${look}`),
  ])
  const { lookUp } = createStage()
  expectSamePicture(lookUp(source, table, 1), expected, { tolerance: 2 })
  expectSamePicture(lookUp(source, table, 0), source)
  // Scales alpha together with the colour. The look-up has to divide by alpha before it reads the
  // table, or a faded pixel would be mapped as a darker colour. At alpha 0 the result must be
  // exactly empty.
  const faded = ({ data }: Picture, alpha: number) => ({
    ...DISPLAY,
    data: data.map((channel) => channel * alpha),
  })
  expectSamePicture(lookUp(faded(source, 0.5), table, 1), faded(expected, 0.5), { tolerance: 2 })
  expectSamePicture(lookUp(faded(source, 0), table, 1), faded(source, 0), { tolerance: 0 })
})

test('a look-up table keeps gradients smooth', () => {
  // Neighbouring table levels lie about 4 apart (255 / 63), while the ramps below move by 1 for
  // each pixel. Reading the nearest level without mixing would show as bands.
  const neutral = pictureOf(512, 512, (x, y) => {
    const blue = (x >> 6) + 8 * (y >> 6)
    return [...[x % 64, y % 64, blue].map((level) => (level * 255) / 63), 255]
  })
  const ramps = pictureOf(WIDTH, HEIGHT, (x, y) => [x, 40 + y, 200 - x, 255])
  expectSamePicture(createStage().lookUp(ramps, neutral, 1), ramps)
})
