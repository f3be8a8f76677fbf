import { expect, test } from 'vitest'

import { EDIT_STYLES } from '../drawing/edit-styles.ts'
import { framedShotsOf } from './framing.ts'
import { letterPlacesOf, usualHeadlineYOf } from './letter-places.ts'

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
  expect(usualHeadlineYOf(shot!, UPRIGHT)).toBeCloseTo(headline)
  expect(shot!.cells[0]!.region[2]).toBeCloseTo(width, 2)
})

/** Whoever is filmed upright may stand anywhere between its upper and its lower edge. */
const uprightTracksOf = (...paths: [from: number, to: number][]) =>
  tracksOf(...paths).map(({ id, samples }) => ({
    id,
    samples: samples.map(([time, along]): (typeof samples)[number] => [time, 0.4, along, 0.2, 0.1]),
  }))

test.each<[string, [from: number, to: number][], boolean]>([
  ['nobody', [], true],
  [
    'two faces',
    [
      [0.1, 0.1],
      [0.6, 0.6],
    ],
    true,
  ],
  ['a face that stays', [[0.3, 0.35]], false],
  ['a face that rises through the picture', [[0.6, 0.1]], true],
])(
  'a wide film shows of an upright shot of %s its whole picture or the face',
  (_, paths, isWhole) => {
    const scenes = [{ id: 0, start: 0, end: 3 }]
    const found = { face_fps: 4, scenes, tracks: uprightTracksOf(...paths), boxes: [] }
    const [shot] = framedShotsOf(found, UPRIGHT, WIDE)
    const { box, region } = shot!.cells[0]!
    expect([region[3] === 1, shot!.backdrop !== undefined]).toEqual([isWhole, isWhole])
    // Nothing is drawn out of shape.
    const shown = (region[2] * UPRIGHT.width) / (region[3] * UPRIGHT.height)
    expect(box[2] / box[3]).toBeCloseTo(shown)
    expect(box[0] + box[2] / 2).toBeCloseTo(WIDE.width / 2)
  },
)

const SQUARE = { width: 1080, height: 1080 }

test.each([
  ['one face', UPRIGHT, [0.1]],
  ['two faces', UPRIGHT, [0.1, 0.7]],
  ['one face', SQUARE, [0.1]],
  ['two faces', WIDE, [0.1, 0.7]],
] as const)('the letters of every style leave %s clear in %o', (_, display, places) => {
  const tracks = tracksOf(...places.map((place): [number, number] => [place, place]))
  const found = { face_fps: 4, scenes: [{ id: 0, start: 0, end: 3 }], tracks, boxes: [] }
  const [shot] = framedShotsOf(found, WIDE, display)
  const faces = shot!.faces!
  expect(faces.length).toBeGreaterThan(0)
  for (const { captions: line, face } of Object.values(EDIT_STYLES)) {
    const letters = line.size / face.linePerEm
    const [headline, captions] = [240, letters].map((height) => ({ height, faces }))
    const { headlineY, captionsY } = letterPlacesOf(
      display,
      { ...captions!, usualY: line.height * display.height },
      { ...headline!, usualY: usualHeadlineYOf(shot!, display) },
    )
    const isClear = (middle: number, height: number) =>
      faces.every(({ top, bottom }) => middle + height / 2 <= top || middle - height / 2 >= bottom)
    expect([isClear(captionsY, letters), isClear(headlineY, 240)]).toEqual([true, true])
    expect(captionsY + letters / 2).toBeLessThan(display.height)
    expect(headlineY + 120).toBeLessThan(captionsY - letters / 2)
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
