/*
 * Checks how moments added to a clip get their framing, using fifty seconds of source with a cut
 * every ten. Most cases rebuild a clip with new ranges, frame what is new, and compare the start,
 * layout and horizontal centres of each scene. Faces are placed so that the expected centre tells
 * whose framing was used: that of a known scene, or that of the faces in the shot.
 */
import { type EditorDocument, readEditorDocument } from '@kavrix/editor-document'
import { layoutOf } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { keptRanges, mainAssetClips, rebuildWithHook } from '../../hook/index.ts'
import { framingFromDocument, usualFraming } from '../edits/index.ts'
import { detectedFacesOf } from '../faces/index.ts'
import { UNSEEN } from '../scenes/index.ts'
import { clipDocumentOf, FULL_SCREEN, shot } from '../testing/test-clips.ts'
import { detectionsOf, faceAt } from '../testing/test-faces.ts'
import { type FilmedFaces, frameNewMoments } from './frame-new-moments.ts'

const WIDE = 16 / 9
/**
 * The crop leaves 0.31640625 of the width, an upright 9:16 slice of a 16:9 picture. Its centre is
 * 0.6 + 0.158, which shows up below as 0.76, while framing by the face itself gives 0.75.
 */
const ASIDE = { ...FULL_SCREEN, crop: { left: 0.6, top: 0, right: 0.08359375, bottom: 0 } }

/** Ten seconds of a person on the left, of two people, of one on the right, of nobody, of one far off. */
const detected = detectedFacesOf(
  detectionsOf([
    [faceAt(0.25, 0.4, 0.32)],
    [faceAt(0.28, 0.4, 0.25), faceAt(0.72, 0.4, 0.25)],
    [faceAt(0.75, 0.4, 0.32)],
    [],
    [faceAt(0.7, 0.4, 0.14)],
  ]),
)

const filmed: FilmedFaces = { detected, sourceAspect: WIDE }

const document = clipDocumentOf({ main: [shot('aside', 0, 4, 23, ASIDE)] })

const takeIn = (...ranges: [number, number][]) => takeInto(document, ...ranges)

function takeInto(document: EditorDocument, ...ranges: [number, number][]) {
  const kept = ranges.map(([startTime, endTime]) => ({ startTime, endTime }))
  const framed = frameNewMoments(document, rebuildWithHook(document, kept), filmed)
  // Framing twice must change nothing. With the result as its own starting point no scene is new,
  // and the very same object has to come back, since callers compare by identity.
  expect(frameNewMoments(document, framed, filmed)).toEqual(framed)
  expect(frameNewMoments(framed, framed, filmed)).toBe(framed)
  return readEditorDocument(framed)
}

const framingsOf = (clip: ReturnType<typeof takeIn>) =>
  keptRanges(clip).map(({ startTime }) => {
    const { layoutId, regions } = framingFromDocument(clip, startTime)!
    return `${startTime} ${layoutId}: ${Object.values(regions)
      .map(({ x, width }) => (x + width / 2).toFixed(2))
      .join(' ')}`
  })

// The range from 5 to 14 crosses the cut at 10 and becomes two scenes, so three ranges give four
// scenes of 5, 4, 4 and 2 seconds.
test('what is taken in is framed by its own faces, shot by shot', () => {
  const grown = takeIn([5, 14], [23, 27], [32, 34])
  expect(framingsOf(grown)).toEqual(['5 2: 0.25', '10 5: 0.28 0.73', '23 2: 0.76', '32 10: 0.50'])
  expect(layoutOf(grown.project).main).toMatch(/0–5, .* 5–9, .* 9–13, .* 13–15$/)
})

// The scene at 23 shows one person in layout 10, so the one person at 2 gets it too. No scene of
// the clip shows two people, so the one at 12 gets the suggested layout.
test('what is taken in has the layout of the clip where as many people are seen', () => {
  const whole = usualFraming('10', UNSEEN, WIDE, document.project.display)
  const clip = clipDocumentOf({ main: [shot('whole', 0, 4, 23, whole)] })
  expect(framingsOf(takeInto(clip, [2, 6], [12, 14], [23, 27]))).toEqual([
    '2 10: 0.50',
    '12 5: 0.29 0.73',
    '23 10: 0.50',
  ])
})

test('more of a shot that the clip shows is framed as there, by whoever framed it', () => {
  const grown = takeIn([20, 22], [23, 29])
  expect(mainAssetClips(grown).map(({ crop }) => crop)).toEqual([ASIDE.crop, ASIDE.crop])
  expect(framingsOf(takeIn([17, 27]))).toEqual(['17 5: 0.28 0.72', '20 2: 0.76'])
})

test('a scene that ends just behind a cut does not frame what follows', () => {
  // The scene runs from 15 to 20.2 and passes the cut at 20 by only 0.2 seconds, under the limit
  // of 0.3. The cut still divides the range, and what follows counts as new.
  const clip = clipDocumentOf({ main: [shot('early', 0, 5.2, 15, ASIDE)] })
  expect(framingsOf(takeInto(clip, [15, 24]))).toEqual(['15 2: 0.76', '20 2: 0.75'])
})

test('a scene that was cut returns as somebody framed it, whatever its faces need', () => {
  // This slice runs from 0.5 to 0.82 and misses the face at 0.25, so a framing made from the faces
  // could not be mistaken for it.
  const own = { ...FULL_SCREEN, crop: { left: 0.5, top: 0, right: 0.18359375, bottom: 0 } }
  const clip = clipDocumentOf({ main: [shot('own', 0, 4, 2, own), shot('aside', 4, 4, 23, ASIDE)] })
  const cut = readEditorDocument(rebuildWithHook(clip, [{ startTime: 23, endTime: 27 }]))
  expect(takeInto(cut, [2, 6], [23, 27])).toEqual(clip)
})

test('a cut changes nothing, and neither does a shot that nobody has looked at', () => {
  const cut = rebuildWithHook(document, [{ startTime: 24, endTime: 26 }])
  expect(takeIn([24, 26])).toEqual(readEditorDocument(cut))
  // Second 50 lies behind the last detected shot, so the new scene keeps the crop that the rebuild
  // gave it.
  expect(mainAssetClips(takeIn([23, 27], [50, 52])).map(({ crop }) => crop)).toEqual([
    ASIDE.crop,
    ASIDE.crop,
  ])
})

test('in a square clip every shot fills the picture around its own speaker', () => {
  // A square takes 0.5625 of a wide picture's width, so this crop is centred at 0.28.
  const filled = {
    transform: { x: 540, y: 540, width: 1080, height: 1080 },
    crop: { left: 0, top: 0, right: 0.4375, bottom: 0 },
  }
  const square = clipDocumentOf({ main: [shot('square', 0, 4, 2, filled)] }, { height: 1080 })
  const grown = takeInto(square, [2, 6], [12, 14], [23, 27], [32, 34], [42, 44])
  expect(framingsOf(grown)).toEqual([
    '2 2: 0.28',
    '12 2: 0.29',
    '23 2: 0.72',
    '32 2: 0.50',
    '42 2: 0.70',
  ])
})
