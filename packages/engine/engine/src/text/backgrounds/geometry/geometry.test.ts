/*
 * Pins the geometry of text backgrounds on one 100 by 40 box, from the noise behind the seeds to
 * the bounds of the painted area. The exact noise values matter most: if they change, every stored
 * seed is drawn differently.
 */
import { expect, test } from 'vitest'

import { frameArms } from './frame.ts'
import { backgroundLayersBounds } from './layer-bounds.ts'
import { markerStrands } from './marker.ts'
import { seededNoise } from './seeded-noise.ts'
import { sketchLoops, sketchSegments, trimPolyline } from './sketch.ts'

const RECT = { x: 0, y: 0, width: 100, height: 40 }

test('stored seeds keep their look', () => {
  // Among them a fractional seed, which is truncated to 1, and a negative one.
  const inputs = [
    [0, 0],
    [0, 1],
    [1.9, 0],
    [7, 5],
    [-3, 2],
  ] as const
  expect(inputs.map(([seed, index]) => seededNoise(seed, index))).toEqual([
    0.7794, 0.54121, 0.19186, 0.97402, 0.72804,
  ])
})

test('a marker runs dry only with gaps, and its band has a limit', () => {
  const strands = markerStrands(RECT, { gaps: 0, tilt: 0, thickness: 2 })
  expect(strands).toHaveLength(26)
  // Thickness 2 is limited to 1.4, so the band is 56 px high and its first and last strand lie 25
  // of 26 spacings apart. The low precision leaves room for the wave, which the strands meet at
  // slightly different points.
  expect(strands.at(-1)![0]!.y - strands[0]![0]!.y).toBeCloseTo((56 * 25) / 26, 0)
  expect(markerStrands(RECT, { gaps: 0.5 }).length).toBeGreaterThan(44)
})

test('a sketch passes in front of the text once in every turn, without a gap in the line', () => {
  const points = sketchLoops(RECT)
  const segments = sketchSegments(points, RECT, ['b'])
  // Two loops and the overshoot make 2.17 turns of 64 steps, rounded to 139 steps and so 140
  // points.
  expect(points).toHaveLength(140)
  expect(segments.map(({ front }) => front)).toEqual([false, true, false, true, false])
  // The index counts from the sliced list, so `segments[index]` is the segment before the current
  // one.
  segments.slice(1).forEach(({ points: [first], from }, index) => {
    expect([first, from]).toEqual([segments[index]!.points.at(-1), segments[index]!.to])
  })
  expect(segments[1]!.points.every(({ y }) => y > 20)).toBe(true)
})

test('a line is trimmed by its length', () => {
  const line = [
    { x: 0, y: 0 },
    { x: 10, y: 0 },
    { x: 10, y: 30 },
  ]
  // The line is 40 long, so half of it takes the first 10 and then 10 of the second segment.
  expect([-1, 0.5, 2].map((share) => trimPolyline(line, share))).toEqual([
    [],
    [line[0], line[1], { x: 10, y: 10 }],
    line,
  ])
})

test('frame corners are circular and take at most half an arm', () => {
  expect(
    [{}, { sides: ['left'] as const }, { arm: 0 }].map((frame) => frameArms(RECT, frame).length),
  ).toEqual([4, 1, 0])
  // The arm is 20 px, which limits the radius of 50 to 10 and puts the centre of the arc at 10,
  // 10.
  const [corner] = frameArms(RECT, { corners: ['tl'], arm: 0.5 }, 50)
  for (const { x, y } of corner!.slice(1, -1)) expect(Math.hypot(x - 10, y - 10)).toBeCloseTo(10)
})

test('bounds hold strokes and shadows, and turn with the box', () => {
  const layer = {
    id: 'a',
    kind: 'shape',
    stroke: { color: 'red', width: 0.1, align: 'outer' },
  } as const
  const shadows = [{ color: 'red', offset: [1, 0] as const }]
  // The outer stroke adds 5 px on each side, and the shadow, moved by 50 px, ends at 150.
  expect(backgroundLayersBounds(RECT, 50, [{ ...layer, shadows }])).toEqual({
    x: -5,
    y: -5,
    width: 155,
    height: 50,
  })
  const turned = backgroundLayersBounds(RECT, 50, [{ ...layer, box: { rotation: 90 } }])!
  // The 110 by 50 area becomes 50 by 110 about the same centre, 50, 20.
  expect(Object.values(turned).map(Math.round)).toEqual([25, -35, 50, 110])
})
