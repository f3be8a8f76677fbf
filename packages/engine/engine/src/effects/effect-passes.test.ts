/*
 * Checks effects as plain data, without drawing: how far they pad, which uniforms they get and
 * which programs a frame asks for.
 */
import { expect, test } from 'vitest'

import { effectPadding, effectPasses } from './effect-passes.ts'
import { buildEffectPrograms, listShaderFailures } from './shader-needs.ts'
import { zeroBorderOf } from './zero-border.ts'

test.each([
  ['blur', { strength: -7 }, 14],
  ['directional_blur', {}, 25],
  ['directional_blur', { amount: 0 }, 1],
  ['directional_blur', { amount: 10, angle: 240 }, 9],
  ['glow', {}, 0],
  ['background_blur', { blur_radius: 30 }, 0],
])('%s with %j pads by %d', (type, values, padding) => {
  expect(effectPadding(type, values)).toBe(padding)
})

// Time before zero must wrap upwards: -25 s is -0.25 of a cycle, which becomes 0.75, and 0.75 *
// 0.2 + 0.1 = 0.25. The noise strength is halved by the scale of 0.5.
test.each([
  [0, 0.1],
  [50, 0.2],
  [-25, 0.25],
])('the noise seed at %d s is %d', (seconds, seed) => {
  expect(effectPasses('noise', {}, seconds, 100, 100, 0.5)[0]!.uniforms).toMatchObject({
    uSeed: expect.closeTo(seed),
    uNoise: 0.125,
  })
})

test.each([
  [960, 540, [0, 0]],
  [500, 512, [1, 0]],
  [960, 500, [1, 1]],
])('an input of %d x %d at half scale fades its borders by %j', (width, height, flags) => {
  expect(zeroBorderOf({ width, height }, { width: 1920, height: 1080 }, 0.5)).toEqual(flags)
})

test('a frame lists each program once, and says what cannot be built', () => {
  const needs = {
    effects: new Map([
      ['glow', {}],
      ['sparkle', {}],
      ['blur', {}],
    ]),
    transitions: new Set(['vortex', 'roll']),
    lut: true,
  }
  // The four `kawase` passes of the glow collapse into one entry, and the order is effects,
  // transitions, look-up. The unknown `sparkle` and `vortex` add nothing here.
  expect(buildEffectPrograms(needs).map(({ id }) => id)).toEqual([
    'bloom-extract',
    'kawase',
    'bloom-composite',
    'gaussian-11',
    'transition:roll',
    'lut',
  ])
  // `mosaic` has failed as well, but this frame does not need it, so its message must not appear
  // below.
  const failedShaders = new Map([
    ['kawase', 'WebGL context lost'],
    ['mosaic', 'Not needed here'],
  ])
  expect(listShaderFailures({ failedShaders }, needs)).toEqual([
    { id: 'kawase', message: 'WebGL context lost' },
    { id: 'sparkle', message: 'Unknown effect shader: sparkle' },
    { id: 'transition:vortex', message: 'Unknown transition shader: vortex' },
  ])
})
