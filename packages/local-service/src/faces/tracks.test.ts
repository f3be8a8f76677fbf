import { expect, test } from 'vitest'

import { tracksOf } from './tracks.ts'

const WIDTH = 0.06
const faceAt = (x: number) => ({ x, y: 0.4, width: WIDTH, height: 0.1, confidence: 1 })

/** Five minutes of looks, between which most frames repeat what was seen last. */
const looksAt = (secondsApart: number, facesAt: (time: number) => number[]) =>
  Array.from({ length: 1_200 }, (_, index) => {
    const time = index / 4
    const seenAt = Math.floor(time / secondsApart) * secondsApart
    return { time, faces: facesAt(seenAt).map(faceAt) }
  })

const swaying = (around: number, by: number, turnSeconds: number) => (time: number) =>
  around + by * Math.sin((2 * Math.PI * time) / turnSeconds)

test.each([0.25, 1.25, 3])(
  'who sways by more than a face’s width is one person, with a look every %f seconds',
  (secondsApart) => {
    for (const turnSeconds of [3, 4, 5, 7]) {
      const sway = swaying(0.45, 0.1, turnSeconds)
      const tracks = tracksOf(looksAt(secondsApart, (time) => [sway(time)]))
      expect(tracks.map(({ length }) => length)).toEqual([1_200])
    }
  },
)

test.each([
  [0.25, 900, 960],
  [1.25, 900, 1_200],
])(
  'two people side by side, each missed at times, stay two with a look every %f seconds',
  (secondsApart, fewer, more) => {
    const [left, right] = [swaying(0.4, 0.03, 5), swaying(0.4 + 2 * WIDTH, 0.03, 6)]
    const facesAt = (time: number) => [
      ...(time % 4 < 3 ? [right(time)] : []),
      ...(time % 5 < 4 ? [left(time)] : []),
    ]
    const tracks = tracksOf(looksAt(secondsApart, facesAt))
    expect(tracks.map(({ length }) => length).toSorted((one, other) => one - other)).toEqual([
      fewer,
      more,
    ])
  },
)
