/*
 * Gives the expected colour of single effects as plain functions of position, for comparison with
 * what the shaders draw. Each entry holds a type, the values to draw it with and a function from
 * `u` and `v`, which run from 0 to 1 across the picture, to a colour with channels from 0 to 1.
 * The functions read the source through one sampler, mostly by moving the point they read,
 * changing the colour found there or averaging several reads. Constants are worked out for one
 * moment and for the listed values, so changing an effect's defaults means changing its formula
 * too.
 */
import type { Picture } from '../../compositor/testing/index.ts'
import type { EffectValues } from '../effect-passes.ts'
import {
  clamp01,
  type Colour,
  HEIGHT,
  mixed,
  samplerOf,
  smoothstep,
  weightedMean,
  WIDTH,
} from './index.ts'

type Formula = [type: string, values: EffectValues, colourAt: (u: number, v: number) => Colour]

const RATIO = WIDTH / HEIGHT
/**
 * Sets alpha to 1 whatever the source had, so formulas built on this hold for opaque pictures.
 */
const opaque = (colour: Colour, change: (channel: number) => number) => [
  ...colour.slice(0, 3).map(change),
  1,
]
/**
 * Measures from the centre in picture heights. Stretching `u` by the ratio keeps circles round,
 * and at 16:9 a corner lies at hypot(0.889, 0.5), about 1.02.
 */
const radiusAt = (u: number, v: number) => Math.hypot((u - 0.5) * RATIO, v - 0.5)
const CORNER = radiusAt(0, 0)

/** What single effects do to each point of a picture, 1.3 seconds in, worked out without a GPU. */
export const effectFormulas = (source: Picture): Formula[] => {
  const read = samplerOf(source)
  // Moves a point around the centre without changing its distance. Dividing by `RATIO` undoes the
  // stretch of `radiusAt`, so an unchanged angle reads the very same point.
  const readPolar = (u: number, v: number, bend: (angle: number) => number) => {
    const angle = bend(Math.atan2(v - 0.5, (u - 0.5) * RATIO))
    return read(
      0.5 + (Math.cos(angle) * radiusAt(u, v)) / RATIO,
      0.5 + Math.sin(angle) * radiusAt(u, v),
    )
  }

  return [
    ['vertical_flip', {}, (u, v) => read(u, 1 - v)],
    ['invert_colors', {}, (u, v) => opaque(read(u, v), (channel) => 1 - channel)],
    [
      'vignette',
      {},
      (u, v) =>
        opaque(
          read(u, v),
          (channel) => channel * (0.4 + 0.6 * smoothstep(1, 0.3, radiusAt(u, v) / CORNER)),
        ),
    ],
    [
      'twirl',
      {},
      (u, v) =>
        readPolar(
          u,
          v,
          (angle) => angle + (Math.PI / 2) * smoothstep(0.6, 0, radiusAt(u, v) / CORNER),
        ),
    ],
    [
      'kaleidoscope',
      { segments: 4.9 },
      (u, v) =>
        readPolar(u, v, (angle) => Math.abs(((angle + 2 * Math.PI) % (Math.PI / 2)) - Math.PI / 4)),
    ],
    [
      'radial_blur',
      { amount: 45 },
      (u, v) =>
        weightedMean(48, (i) => [
          readPolar(
            u,
            v,
            (angle) =>
              angle +
              ((i + 0.5) / 48 - 0.5) * (Math.PI / 4) * smoothstep(0.1, 1, radiusAt(u, v) / CORNER),
          ),
          1,
        ]),
    ],
    [
      'solarize',
      { threshold: 0.3, amount: 0.8 },
      (u, v) =>
        opaque(read(u, v), (channel) => channel + (channel < 0.3 ? 0 : 0.8 * (1 - 2 * channel))),
    ],
    [
      'posterize',
      { levels: 2.7 },
      (u, v) => opaque(read(u, v), (channel) => Math.floor(channel * 2 + 0.5) / 2),
    ],
    [
      'sharpen',
      { amount: 4 },
      (u, v) => {
        // The mean of the four direct neighbours, one pixel away. The difference from it is added
        // four times: a channel of 0.5 among neighbours of 0.45 becomes 0.7. Alpha goes through
        // the same sum and stays 1 where all are opaque.
        const around = weightedMean(4, (i) => [
          read(u + [1, -1, 0, 0][i]! / WIDTH, v + [0, 0, 1, -1][i]! / HEIGHT),
          1,
        ])
        return read(u, v).map((channel, index) => clamp01(channel + 4 * (channel - around[index]!)))
      },
    ],
    [
      'focus_blur',
      { amount: 20 },
      (u, v) => {
        // The weight is 0 up to 0.35 of the way to a corner and 1 from 0.7 on. It scales the reach
        // as well as the mix, so the centre stays sharp and the blur grows without a visible step.
        const weight = smoothstep(0.35, 0.7, radiusAt(u, v) / CORNER)
        // Sixteen reads on two rings of eight: the angle starts over at `i` = 8, where the reach
        // doubles from 10 to 20 pixels.
        const blurred = weightedMean(16, (i) => {
          const angle = (i * Math.PI) / 4
          const reach = weight * (i < 8 ? 10 : 20)
          return [
            read(u + (Math.cos(angle) * reach) / WIDTH, v + (Math.sin(angle) * reach) / HEIGHT),
            1,
          ]
        })
        return mixed(read(u, v), blurred, weight)
      },
    ],
    [
      'lens',
      { fringing: 1 },
      (u, v) => {
        // Each channel is read at its own distance from the centre, which makes the coloured
        // fringes. At a radius of 0.5 red reads at 1.12 times the distance, green at 1.1 and blue
        // at 1.08, so they part more towards the corners.
        const readBent = (bend: number) => {
          const reach = 1 + bend * radiusAt(u, v) ** 2
          return read(0.5 + (u - 0.5) * reach, 0.5 + (v - 0.5) * reach)
        }
        return [readBent(0.48)[0]!, readBent(0.4)[1]!, readBent(0.32)[2]!, 1]
      },
    ],
    [
      'ripple',
      { amplitude: 0.05 },
      (u, v) => {
        // Dividing by the radius turns the offset into a unit direction, so the shift is at most
        // 0.05 of the height anywhere. Near the centre that division would blow up, hence the cut
        // to 0.
        const radius = radiusAt(u, v)
        const push = radius > 0.0001 ? (0.05 * Math.sin(radius * 28 - 3.9)) / radius : 0
        return read(u + (u - 0.5) * push, v + (v - 0.5) * push)
      },
    ],
    ['swinging', {}, (u, v) => readPolar(u, v, (angle) => angle + (Math.PI / 30) * Math.sin(2.6))],
    [
      'pulse',
      {},
      (u, v) => {
        // The zoom runs between 1 and 1.12, so it never drops below 1 and the reads stay inside
        // the picture.
        const zoom = 1.06 + 0.06 * Math.sin(5.2)
        return read((u - 0.5) / zoom + 0.5, (v - 0.5) / zoom + 0.5)
      },
    ],
    ['wave', {}, (u, v) => read(u + Math.sin(v * 12 + 2.6) * 0.02, v)],
    [
      'rgb_split',
      {},
      (u, v) => [read(u - 10 / WIDTH, v)[0]!, read(u, v)[1]!, read(u + 10 / WIDTH, v)[2]!, 1],
    ],
    [
      'mosaic',
      { size: 10 },
      (u, v) => read((Math.floor(u * 16) + 0.5) / 16, (Math.floor(v * 9) + 0.5) / 9),
    ],
    [
      'directional_blur',
      { angle: 90 },
      (u, v) => weightedMean(49, (i) => [read(u, v + (i / 2 - 12) / HEIGHT), 1]),
    ],
    [
      'background_blur',
      {},
      (u, v) =>
        weightedMean(25, (i) => [
          read(u + (2.5 * (i - 12)) / WIDTH, v),
          Math.exp(-((i - 12) ** 2) / 72),
        ]),
    ],
    [
      'halo_effect',
      { center: [0.3, 0.6], end_time: 1 },
      (u, v) =>
        opaque(
          read(u, v),
          (channel) =>
            channel * (0.5 + 0.5 * smoothstep(0.25, 0.2, Math.hypot((u - 0.3) * RATIO, v - 0.6))),
        ),
    ],
  ]
}
