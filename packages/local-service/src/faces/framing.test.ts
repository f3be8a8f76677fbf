import { expect, test } from 'vitest'

import { EDIT_STYLES } from '../drawing/edit-styles.ts'
import { captionHeightOf, framedShotsOf, headlineYOf } from './framing.ts'

const WIDE = { width: 1920, height: 1080 }
const UPRIGHT = { width: 1080, height: 1920 }

/** Four looks a second at faces that move evenly from one place to another. */
const tracksOf = (...paths: [from: number, to: number][]) =>
  paths.map(([from, to], id) => ({
    id,
    samples: Array.from({ length: 12 }, (_, look): [number, number, number, number, number] => [
      look / 4,
      from + ((to - from) * look) / 11,
      0.3,
      0.1,
      0.2,
    ]),
  }))

test.each([
  ['nobody', WIDE, [], '10', 1, 303.75],
  ['a face that stays', WIDE, [[0.4, 0.5]], '2', 0.316, 345.6],
  ['a face that walks through the picture', WIDE, [[0.1, 0.7]], '10', 1, 303.75],
  [
    'two faces',
    WIDE,
    [
      [0.1, 0.1],
      [0.7, 0.7],
    ],
    '5',
    0.405,
    960,
  ],
  ['nobody in an upright video', UPRIGHT, [], '2', 1, 345.6],
] as const)('an upright clip of %s', (_, source, paths, layoutId, width, headline) => {
  const scenes = [{ id: 0, start: 0, end: 3 }]
  const tracks = tracksOf(...paths.map(([from, to]): [number, number] => [from, to]))
  const found = { face_fps: 4, scenes, tracks, boxes: [] }
  const [shot] = framedShotsOf(found, source, UPRIGHT)
  expect(shot!.layoutId).toBe(layoutId)
  expect(headlineYOf(shot!, UPRIGHT)).toBeCloseTo(headline)
  expect(shot!.cells[0]!.region[2]).toBeCloseTo(width, 2)
})

test('captions stand below the lower one of two faces, in every style', () => {
  const tracks = tracksOf([0.1, 0.1], [0.7, 0.7])
  const found = { face_fps: 4, scenes: [{ id: 0, start: 0, end: 3 }], tracks, boxes: [] }
  const shots = framedShotsOf(found, WIDE, UPRIGHT)
  const { box, region } = shots[0]!.cells[1]!
  const chin = box[1] + ((0.5 - region[1]) / region[3]) * box[3]
  for (const { captions, face } of Object.values(EDIT_STYLES)) {
    const letters = captions.size / face.linePerEm
    const height = captionHeightOf(shots, captions.height) * UPRIGHT.height
    expect(height - letters / 2).toBeGreaterThan(chin)
    expect(height + letters / 2).toBeLessThan(UPRIGHT.height)
  }
})

test('who leans over once in a long talk stays as large as in the rest of it', () => {
  const samples = Array.from(
    { length: 1_200 },
    (_, look): [number, number, number, number, number] => [
      look / 4,
      look > 600 && look < 610 ? 0.7 : 0.4,
      0.3,
      0.1,
      0.2,
    ],
  )
  const scenes = [{ id: 0, start: 0, end: 300 }]
  const found = { face_fps: 4, scenes, tracks: [{ id: 0, samples }], boxes: [] }
  expect(framedShotsOf(found, WIDE, UPRIGHT)[0]!.layoutId).toBe('2')
})
