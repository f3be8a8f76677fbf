/*
 * Pins down the thresholds of the capture checks with plain numbers: no camera or microphone is
 * needed. Faces are given as fractions of the picture, levels in decibels.
 */
import { expect, test } from 'vitest'

import {
  framingVerdict,
  mostFrequent,
  movementVerdict,
  portraitCrop,
  toCropBox,
} from './framing.ts'
import { averageLuma, lightVerdict } from './light.ts'
import { audioVerdict } from './sound.ts'
import { checksOf, firstFailingCheck } from './verdicts.ts'

/**
 * Centred across the picture, as 0.35 + 0.3 / 2 is 0.5. The framing cases below each change one
 * thing about it.
 */
const FACE = { x: 0.35, y: 0.22, width: 0.3, height: 0.2 }

test.each([
  ['good', [FACE]],
  ['no_face', []],
  ['several_faces', [FACE, FACE]],
  ['too_close', [{ ...FACE, height: 0.31 }]],
  ['too_far', [{ ...FACE, height: 0.1 }]],
  ['head_cut', [{ ...FACE, y: 0.02 }]],
  ['too_low', [{ ...FACE, y: 0.4 }]],
  ['off_center', [{ ...FACE, x: 0.2 }]],
])('framing is %s', (verdict, faces) => {
  expect(framingVerdict(faces)).toBe(verdict)
})

test('a face of a wide frame is judged inside the portrait picture', () => {
  // A centred 9:16 crop of 1920x1080 is 607.5 pixels wide, or 0.316 of the width, and starts at
  // 0.342. So x becomes (0.4 - 0.342) / 0.316 = 0.184, and y stays.
  const box = toCropBox({ ...FACE, x: 0.4, width: 0.1 }, portraitCrop(1920, 1080))
  expect([box.x, box.width, box.y]).toEqual([0.184, 0.316, 0.22].map((n) => expect.closeTo(n)))
})

test('one odd frame changes no verdict, and a tie goes to the newest', () => {
  expect(mostFrequent(['good', 'good', 'low'])).toBe('good')
  expect(mostFrequent(['good', 'low', 'good', 'low'])).toBe('low')
})

test('movement is measured in face widths', () => {
  // The face jumps sideways on every other sample. A shift of 0.2 is two thirds of its width and
  // one of 0.1 a third; seven samples are too few for a verdict.
  const swaying = (by: number, length = 8) =>
    Array.from({ length }, (_, index) => ({ ...FACE, x: FACE.x + (index % 2) * by }))
  expect([swaying(0.2, 7), swaying(0.1), swaying(0.2)].map(movementVerdict)).toEqual([
    undefined,
    'still',
    'moving',
  ])
})

test('a dim face before a bright room is backlit', () => {
  // Two RGBA pixels, one dark and one bright. The face box ends at half the width and so covers
  // only the dark one: 70 against an average of 160.
  const pixels = [70, 70, 70, 255, 250, 250, 250, 255]
  const face = averageLuma(pixels, 2, 1, { x: -0.2, y: 0, width: 0.7, height: 1 })
  expect(lightVerdict(face, averageLuma(pixels, 2, 1))).toBe('backlit')
  expect([lightVerdict(face, 80), lightVerdict(50, 80), lightVerdict(230, 200)]).toEqual([
    'good',
    'dark',
    'overexposed',
  ])
})

test.each([
  ['silent', -90, -70, -60],
  ['clipping', -60, -12, -0.5],
  ['quiet', -70, -42, -30],
  ['noisy', -40, -30, -20],
  ['good', -60, -25, -10],
])('sound is %s', (verdict, floorDb, speechDb, peakDb) => {
  // Quiet and loud samples alternate, so each case has both a noise floor and a speech level.
  const samples = Array.from({ length: 20 }, (_, atMs) => ({
    atMs,
    rmsDb: atMs % 2 ? speechDb : floorDb,
    peakDb,
  }))
  expect(audioVerdict(samples)).toBe(verdict)
})

test('sound is cued before framing, but not while it is still pending', () => {
  const verdicts = { framing: 'too_far', light: 'dark', movement: 'pending' } as const
  expect(firstFailingCheck(checksOf({ ...verdicts, audio: 'quiet' }), true)?.id).toBe('audio')
  const checks = checksOf({ ...verdicts, audio: 'pending' })
  expect(firstFailingCheck(checks, true)?.id).toBe('framing')
  // With the flag off, the failing framing is passed over and light is next.
  expect(firstFailingCheck(checks, false)?.id).toBe('light')
})
