import { expect, test } from 'vitest'

import {
  clampCropToMedia,
  findStatefulRadiusTrack,
  fitCropFractions,
  readClipTransform,
} from './index.ts'

const box = { width: 100, height: 50, position: [7, 9] }
const keying = (...tracks: object[]) => ({ propertyAnimator: { tracks } })
const track = (property: string, values: unknown[], type = 'number') => ({
  property,
  type,
  keyframes: values.map((value, time) => ({ time, value })),
})

test('a mirrored, cropped and zoomed box becomes fractions and a transform', () => {
  const style = { ...box, scale: [-2, 1], crop: [10, 0, 10, 0], zoom: [2, 3], cropOffset: [25, -5] }
  const { crop, zoom, transform, findings } = readClipTransform(style, {})
  expect(crop).toEqual({ left: 1 / 12, top: 0, right: 1 / 12, bottom: 0 })
  expect(zoom).toEqual({ factor: 2, centerX: 0.75, centerY: 0.4 })
  expect(transform).toEqual({ x: 7, y: 9, width: 200, height: 50, rotation: 0, reflectX: true })
  expect(findings).toMatchObject([{ code: 'anisotropic-zoom', details: { zoomX: 2, zoomY: 3 } }])
})

const FROM_PIXELS = [0.2, 0, 1, 0]
const growing = {
  animationController: { animationDataIn: { propertyAnimations: [{ property: 'scaleX' }] } },
}

test.each([
  ['a still clip', {}, {}, [0.5, 0.5, 0.5, 0.5], []],
  ['a keyed radius', {}, keying(track('cornerRadiusTL', [1])), FROM_PIXELS, []],
  ['a keyed scale', {}, keying(track('scale', [[1, 1]])), FROM_PIXELS, []],
  ['a relative radius', { relativeCornerRadius: true }, {}, FROM_PIXELS, []],
  [
    'a relative radius that grows',
    { relativeCornerRadius: true },
    growing,
    FROM_PIXELS,
    ['relative-corner-radius'],
  ],
])('the remembered percentage and the corners of %s', (_, style, clip, corners, codes) => {
  const { cornerRadius, findings } = readClipTransform(
    { ...box, cornerRadius: [10, -4, 80, 0], ...style },
    { customData: [['cornerRadiusPercent', 150]], ...clip },
  )
  expect(cornerRadius).toEqual(corners)
  expect(findings.map(({ code }) => code)).toEqual(codes)
})

test.each([
  [{ height: undefined }, {}, 'Invalid saved geometry number'],
  [{ zoom: [1] }, {}, 'Invalid saved zoom'],
  [{}, { propertyAnimator: { tracks: {} } }, 'Invalid saved property animation'],
])('a geometry that cannot be computed with is refused', (style, clip, message) => {
  expect(() => readClipTransform({ ...box, ...style }, clip)).toThrow(message)
})

test('crops that would leave nothing are fitted', () => {
  expect(fitCropFractions(0.6, 0.6)).toEqual([
    expect.closeTo(0.499_999_5, 9),
    expect.closeTo(0.499_999_5, 9),
  ])
  expect(clampCropToMedia([80, -3, 60, 70], 100, 50)).toEqual([60, 0, 40, 50])
})

test.each([
  [
    'one corner that leaves its radius',
    [track('alpha', [1]), track('cornerRadiusTR', [8, 20])],
    {},
    1,
  ],
  [
    'all corners',
    [
      track(
        'cornerRadius',
        [
          [4, 8, 0, 0],
          [0, 0, 0, 0],
        ],
        'vector4',
      ),
    ],
    {},
    0,
  ],
  ['a corner that never has its radius', [track('cornerRadiusTL', [8, 20])], {}, undefined],
  [
    'a change that is trimmed away',
    [track('cornerRadiusTR', [8, 20])],
    { rightTrim: 4 },
    undefined,
  ],
  [
    'two radius tracks',
    [track('cornerRadiusTR', [8, 20]), track('cornerRadiusTL', [4])],
    {},
    undefined,
  ],
])('the stateful radius track of %s', (_, tracks, fields, index) => {
  const style = { relativeCornerRadius: true, cornerRadius: [4, 8, 0, 0] }
  expect(findStatefulRadiusTrack({ duration: 5, ...keying(...tracks), ...fields }, style)).toBe(
    index,
  )
})
