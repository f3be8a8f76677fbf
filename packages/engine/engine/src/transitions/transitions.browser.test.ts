/*
 * Checks the transitions by drawing them and reading the pixels back. One group compares the ends
 * of every catalogue entry with the plain pictures, another compares simple slides and a fade with
 * ffmpeg, and a third recomputes selected shaders on the processor. The last tests cover the cut,
 * parameters beyond their range and unknown ids. `createStage` gives each test its own compositor
 * and a `draw` that returns a picture.
 */
import { expect, test } from 'vitest'

import { releaseTexture } from '../compositor/index.ts'
import {
  createTestCompositor,
  expectSamePicture,
  type Picture,
  readTexture,
  textureOf,
  texturesOnLoan,
} from '../compositor/testing/index.ts'
import {
  clamp01,
  type Colour,
  computedPicture,
  ffmpegPicture,
  HEIGHT,
  mixed,
  samplerOf,
  smoothstep,
  wavyPicture,
  weightedMean,
  WIDTH,
} from '../effects/testing/index.ts'
import { TRANSITIONS } from './catalogue/index.ts'
import { renderTransition, transitionShaderSource } from './index.ts'

const OUTGOING = wavyPicture(1)
const INCOMING = wavyPicture(4)

const createStage = (outgoing = OUTGOING, incoming = INCOMING) => {
  const compositor = createTestCompositor()
  const [from, to] = [
    textureOf(compositor, outgoing, 'drawn'),
    textureOf(compositor, incoming, 'drawn'),
  ]
  const draw = (id: string, progress: number, parameters = {}): Picture => {
    const result = renderTransition(
      compositor,
      compositor.shaderCatalogue,
      from,
      to,
      id,
      progress,
      parameters,
    )
    const picture = readTexture(compositor, result, 'drawn')
    // The result belongs to the caller, so it goes back to the pool, but only after its pixels
    // have been read.
    releaseTexture(compositor.texturePool, result)
    return picture
  }
  return { compositor, draw }
}

const meanDistanceOf = (a: Picture, b: Picture): number =>
  a.data.reduce((sum, channel, index) => sum + Math.abs(channel - b.data[index]!), 0) /
  a.data.length

/** Compiling them all in one test takes too long on a busy machine. */
const QUARTERS = [0, 1, 2, 3]

// The index modulo 4 puts each transition in exactly one quarter, and soft expectations let the
// loop go on to report every failing id.
test.each(QUARTERS)(
  'every transition leaves the first picture and reaches the second without a jump (%i)',
  (quarter) => {
    const [outgoing, incoming] = [wavyPicture(1, 48, 27), wavyPicture(4, 48, 27)]
    const { draw } = createStage(outgoing, incoming)
    for (const { id } of TRANSITIONS.filter((_, index) => index % QUARTERS.length === quarter)) {
      const exact = id === 'additive_dissolve' ? 1 : 0
      expect.soft(meanDistanceOf(draw(id, 0), outgoing), `${id} at 0`).toBeLessThanOrEqual(exact)
      expect.soft(meanDistanceOf(draw(id, 1), incoming), `${id} at 1`).toBeLessThanOrEqual(exact)
      // These keep their shutter open to the last moment.
      const near = /^spin_c|^spring/.test(id) ? 12 : 3
      // A thousandth from either end the picture must still be close to the plain one, which
      // catches a body that jumps as soon as it starts.
      expect.soft(meanDistanceOf(draw(id, 0.001), outgoing), `${id} after 0`).toBeLessThan(near)
      expect.soft(meanDistanceOf(draw(id, 0.999), incoming), `${id} before 1`).toBeLessThan(near)
    }
  },
)

test.each([
  ['cross_dissolve', 0.25, 'fade', 0.25],
  ['push_left', 0.5, 'slideleft', 0.5],
  ['push_right', 0.5, 'slideright', 0.5],
  ['push_up', 0.5, 'slideup', 0.5],
  ['whip_down', 0.5, 'slidedown', 0.5],
])('%s at %d is what ffmpeg draws', async (id, progress, name, ffmpegProgress) => {
  // Freezes the source: the first frame is kept and repeated 11 times, giving 12 frames, or 3
  // seconds at 4 frames a second. Planar RGB avoids colour loss from subsampled chroma.
  const still = (source: string) =>
    `${source}=s=160x90:r=4:d=3,format=gbrp,trim=end_frame=1,loop=11:1,setpts=N/4/TB,fps=4`
  const [first, second] = [still('testsrc2'), still('smptebars')]
  // The blend lasts one second at 4 frames a second, so frame n stands at progress n / 4: 0.5
  // picks frame 2. Only multiples of a quarter can be compared this way.
  const blend = `xfade=${name}:duration=1:offset=0,trim=start_frame=${ffmpegProgress * 4}`
  const [outgoing, incoming, expected] = await Promise.all([
    ffmpegPicture(first),
    ffmpegPicture(second),
    ffmpegPicture(`${first}[a];${second}[b];[a][b]${blend}`),
  ])
  // Blur is turned off because the ffmpeg slides have none, and the extra key shows that an
  // unknown parameter does no harm.
  const parameters = { motion_blur: 0, blur_intensity: 0, unknown: 1 }
  expectSamePicture(createStage(outgoing, incoming).draw(id, progress, parameters), expected)
})

// The formulas once more, for the processor. The hash needs the card's 32-bit rounding.
const single = Math.fround
const fract = (value: number) => single(value - Math.floor(value))
const hash = (x: number, y: number): number => {
  const [a, b] = [x, y].map((value) => fract(single(single(value) * single(0.1031)))) as [
    number,
    number,
  ]
  const term = (p: number, q: number) => single(p * single(q + single(33.33)))
  const dot = single(single(term(a, b) + term(b, a)) + term(a, a))
  return fract(single(single(single(a + dot) + single(b + dot)) * single(a + dot)))
}
/**
 * Scaling by the picture size gives pixel coordinates, and the tap offset gives each tap a
 * different value. Leaving out `tap` shares one jitter among all taps of a pixel, as
 * `spin_clockwise` does.
 */
const jitterAt = (u: number, v: number, tap = 0) =>
  hash(u * WIDTH + 17 * tap, v * HEIGHT + 31 * tap)
const quintic = (t: number) => clamp01(t) ** 3 * (clamp01(t) * (6 * clamp01(t) - 15) + 10)
/**
 * Folds a coordinate back into 0 to 1 with a period of 2: 1.2 becomes 0.8 and -0.1 becomes 0.1.
 */
const mirror = (q: number) => Math.abs((q / 2 + 0.5 - Math.floor(q / 2 + 0.5)) * 2 - 1)
const RATIO = WIDTH / HEIGHT
const [from, to] = [samplerOf(OUTGOING), samplerOf(INCOMING)]
const offCentre = (sample: typeof from, x: number, y: number) =>
  sample(mirror(0.5 + x), mirror(0.5 + y))
/**
 * Takes x and y in picture heights, so the turned x is divided by the ratio to get back to picture
 * widths.
 */
const turned = (sample: typeof from, x: number, y: number, angle: number) =>
  offCentre(
    sample,
    (x * Math.cos(angle) + y * Math.sin(angle)) / RATIO,
    y * Math.cos(angle) - x * Math.sin(angle),
  )

/**
 * These are written for the progress the test uses, 0.45, and not for the whole run:
 * `spin_clockwise` reads only the outgoing picture, and `slide_over_left` leaves its phase
 * unclamped.
 */
const FORMULAS: Record<string, (u: number, v: number, p: number) => Colour> = {
  slide_over_left: (u, v, p) => {
    const phase = (p - 0.4) / 0.42
    // The slope of smoothstep, 6t(1 - t), gives the speed of the slide, and a shutter of 0.06
    // turns that into the distance the taps cover. At 0.45 this is about 0.012 of the width.
    const span = (0.06 * 0.13 * 6 * phase * (1 - phase)) / 0.42
    return weightedMean(31, (i) => {
      const x = u - (1 - (1.1 - 0.13 * smoothstep(0, 1, phase) + (i / 30 - 0.5) * span))
      return [x >= 0 && x <= 1 ? to(x, v) : from(u, v), 1 - Math.abs(i / 15 - 1) * 0.35]
    })
  },
  zoom_blur: (u, v, p) => {
    // The divisors are the lengths of the shader's envelopes: 0.495 is 0.92 - 0.425. The factor
    // 0.8 stands for the streak strength, which this test leaves at its default.
    const [leaving, arriving] = [0.8 * quintic(p / 0.575), 0.8 * (1 - quintic((p - 0.425) / 0.495))]
    return weightedMean(31, (i) => {
      const ray = (i + jitterAt(u, v, i)) / 31
      const at = (sample: typeof from, scale: number) =>
        offCentre(sample, (u - 0.5) / scale, (v - 0.5) / scale)
      const colours = [
        at(from, 2 ** p * (1 + leaving * ray)),
        at(to, 2 ** p / 2 / (1 + arriving * ray)),
      ] as const
      return [mixed(...colours, clamp01((p - 0.425) / 0.15)), 1 - 0.55 * ray]
    })
  },
  spin_clockwise: (u, v, p) => {
    const angle = 2 * Math.PI * (0.7 * p + 0.3 * smoothstep(0, 1, p))
    const arc = (0.35 * 0.8 * (0.7 + 1.8 * p * (1 - p))) / 1.15
    const scale = 1 + 0.4 * Math.sin(Math.PI * p)
    return weightedMean(31, (i) => [
      turned(
        from,
        ((u - 0.5) * RATIO) / scale,
        (v - 0.5) / scale,
        angle + ((i + jitterAt(u, v)) / 31 - 0.5) * arc,
      ),
      1,
    ])
  },
  fast_swipe_left: (u, v, p) => {
    const width = 0.7 * (0.24 * (1 - quintic((p - 0.4) / 0.2)) + 0.025 * (1 - (p - 0.4) / 0.6) ** 3)
    return weightedMean(41, (i) => {
      const centred = (i + jitterAt(u, v, i)) / 41 - 0.5
      // Each tap evaluates the whole movement at its own moment. At 0.45 the width is about 0.164,
      // so the taps run from roughly 0.37 to 0.53 and some fall before the incoming picture starts
      // to appear.
      const q = p + centred * width
      const at = (sample: typeof from, travel: number, scale: number) =>
        offCentre(sample, (u - 0.5 - travel) / scale, (v - 0.5) / scale)
      const outgoing = at(from, 0.72 * (q / 0.4) ** 3, 1 + 0.15 * quintic(q / 0.4))
      const incoming = at(
        to,
        -0.72 * (1 - clamp01((q - 0.34) / 0.66)) ** 6,
        1 + 0.1 * (1 - clamp01((q - 0.4) / 0.6)) ** 1.5,
      )
      return [
        mixed(outgoing, incoming, quintic((q - 0.36) / 0.09)),
        1 - Math.abs(2 * centred) * 0.35,
      ]
    })
  },
  soft_wipe_down: (u, v, p) => {
    const [place, edge] = [v - 0.5, -0.65 + 1.3 * p]
    const nearness = 1 - smoothstep(0, 0.15, Math.abs(place - edge))
    // Away from the edge all offsets are 0, so one tap equals the 81 of the 9 by 9 grid. At 0.45
    // the edge lies at v = 0.435, with the incoming picture above it.
    return weightedMean(nearness > 0 ? 81 : 1, (i) => {
      const [along, across] = [((i % 9) - 4) / 4, (Math.floor(i / 9) - 4) / 4]
      const at = [u + across * 0.035 * nearness, v + along * 0.06 * nearness] as const
      return [
        mixed(to(...at), from(...at), smoothstep(edge - 0.15, edge + 0.15, place)),
        Math.exp(-2 * along ** 2 - 2 * across ** 2),
      ]
    })
  },
}

test.each(Object.entries(FORMULAS))('%s follows its formula', (id, formula) => {
  const expected = computedPicture((u, v) => formula(u, v, 0.45))
  expectSamePicture(createStage().draw(id, 0.45), expected, { tolerance: 2, skipEdges: true })
})

test('the cut falls exactly on the middle', () => {
  const { draw } = createStage()
  expectSamePicture(draw('none', 0.49), OUTGOING)
  expectSamePicture(draw('none', 0.5), INCOMING)
})

// If 0.2 were cut down to 0.08, both draws would be the same picture and their distance 0.
test('a parameter is not held to its range', () => {
  const { draw } = createStage()
  const strongest = draw('blur_dissolve', 0.5, { blur_strength: 0.08 })
  expect(
    meanDistanceOf(draw('blur_dissolve', 0.5, { blur_strength: 0.2 }), strongest),
  ).toBeGreaterThan(1)
})

// The renderer and the source builder each look up the id themselves, so both refusals are
// checked.
test('an unknown transition is refused and keeps no texture', () => {
  const { compositor, draw } = createStage()
  expect(() => draw('vortex', 0.5)).toThrow('Unknown transition: vortex')
  expect(() => transitionShaderSource('vortex')).toThrow('Unknown transition shader: vortex')
  expect(texturesOnLoan(compositor)).toBe(0)
})
