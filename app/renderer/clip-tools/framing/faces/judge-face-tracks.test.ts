/*
 * Checks the verdicts on faces over invented stretches of film, and the choice of a steady corner
 * camera. Each case builds frames from a function of time, judges them, and reports the verdict on
 * every face of the first frame as one string, in the order of the faces.
 */
import { expect, it } from 'vitest'

import { faceAt, framesOf, swaying } from '../testing/test-faces.ts'
import type { FaceBox, FaceFrame } from './face-boxes.ts'
import { judgeFaceTracks } from './judge-face-tracks.ts'
import { stableOverlayBox } from './stable-overlay-box.ts'

/**
 * Functions rather than constants, because verdicts are looked up by object identity and each
 * frame needs faces of its own.
 */
const left = () => faceAt(0.3, 0.45, 0.25)
const right = () => faceAt(0.7, 0.45, 0.25)
const corner = () => faceAt(0.9, 0.85, 0.1)
const shifted = (face: FaceBox, dx: number) => ({ ...face, x: face.x + dx })

/** Of the faces in the first frame. */
function verdictsOf(frames: FaceFrame[], cuts: number[] = [], cornerSupport = 1): string {
  const verdicts = Object.entries(judgeFaceTracks(frames, cuts, cornerSupport))
  return frames[0]!.faces
    .map((face) => verdicts.find(([, faces]) => faces.has(face))?.[0] ?? 'none')
    .join(' ')
}

// Ten seconds outlast the eight that a person may hold still, five do not, so the same motionless
// face is a picture in one case and a person in the other. In the crowd the upper median height is
// 0.1, so the five faces below 0.15 are dropped and the one of 0.3 stays.
it.each<[string, number, (time: number) => FaceBox[], string]>([
  ['a swaying head', 5, (time) => [swaying(left(), time)], 'people'],
  ['a tiny face', 5, (time) => [swaying(faceAt(0.5, 0.5, 0.05), time)], 'none'],
  ['one look at one large face', 0.25, () => [left()], 'people'],
  ['one look at two', 0.25, () => [left(), faceAt(0.6, 0.5, 0.1)], 'alone unsure'],
  ['a picture', 10, () => [left()], 'none'],
  ['a picture under a pan', 10, (time) => [shifted(left(), time / 50)], 'none'],
  ['a short stillness', 5, () => [left()], 'people'],
  ['a still listener', 10, (time) => [swaying(left(), time), right()], 'people people'],
  ['a still corner camera', 10, () => [corner()], 'people'],
  [
    'a poster that is waved about',
    5,
    (time) => [left(), right()].map((face) => shifted(face, Math.sin(time) / 20)),
    'none none',
  ],
  [
    'a speaker before a crowd',
    2,
    (time) =>
      [0.3, 0.1, 0.1, 0.1, 0.1, 0.1].map((height, slot) =>
        swaying(faceAt(slot ? 0.35 + slot / 10 : 0.15, 0.5, height), time, 3 + slot),
      ),
    'people none none none none none',
  ],
])('judges %s', (_, seconds, facesAt, expected) => {
  expect(verdictsOf(framesOf(seconds, facesAt))).toBe(expected)
})

// Half a second gives too few looks to judge stillness, so the verdict rests on the number of
// looks alone.
it('asks for as many looks at a corner as the content type wants', () => {
  const frames = framesOf(0.5, () => [corner()])
  expect([verdictsOf(frames, [], 1), verdictsOf(frames, [], 4)]).toEqual(['people', 'unsure'])
})

it('believes in a face that comes back in two other shots', () => {
  // The empty frames between whole seconds are the gap that lets unconfirmed tracks vouch for each
  // other. Three glimpses leave two other shots as witnesses, two leave only one.
  const glimpses = (count: number) =>
    framesOf(count, (time) => (time % 1 === 0 ? [left(), faceAt(0.6, 0.5, 0.1)] : []))
  expect(verdictsOf(glimpses(3), [1, 2])).toBe('people unsure')
  expect(verdictsOf(glimpses(2), [1, 2])).toBe('alone unsure')
})

it('takes the corner camera that most frames agree on', () => {
  const box = { x: 0.5, y: 0.5, width: 0.25, height: 0.25 }
  const stray = { ...box, x: 0.1 }
  expect(stableOverlayBox([box, undefined], corner())).toBeUndefined()
  // The median left edge of 0.1, 0.5 and 0.5 is 0.5, and two of three boxes agree with it. Two of
  // four are no majority.
  expect(stableOverlayBox([box, stray, box], corner())).toEqual(box)
  expect(stableOverlayBox([box, stray, box, stray], corner())).toBeUndefined()
})
