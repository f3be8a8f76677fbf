/*
 * Checks in tables which test is the narrowest to accept a file, how file names are cleaned, and
 * when the measured length of a recording overrules the one that its file states.
 */
import { expect, test } from 'vitest'

import {
  isAcceptedMediaFile,
  isAcceptedResourceFile,
  isAcceptedVideoFile,
} from './media-formats.ts'
import { correctProbedDuration, registerRecordedDuration } from './recorded-duration.ts'
import { sanitizeFileName } from './sanitize-file-name.ts'

test.each([
  ['clip.MOV', '', 'video'],
  ['a', 'Video/MP4; codecs=avc1', 'video'],
  ['tape.ts', 'text/vnd.trolltech.linguist', 'video'],
  ['old.asf', 'application/vnd.ms-asf', 'video'],
  ['song.mp3', 'audio/mpeg', 'media'],
  ['loop.gif', 'image/gif', 'resource'],
  ['notes.pdf', 'application/pdf', 'resource'],
  ['a.mp4', 'video/x-unknown', 'none'],
  ['x.bin', 'application/octet-stream', 'none'],
  ['mp4', '', 'none'],
])('%s of type "%s" is accepted as %s', (name, type, narrowest) => {
  // The order matters: find stops at the first test that accepts, and a video passes all three.
  const tests = {
    video: isAcceptedVideoFile,
    media: isAcceptedMediaFile,
    resource: isAcceptedResourceFile,
  }
  expect(Object.entries(tests).find(([, accepts]) => accepts({ name, type }))?.[0] ?? 'none').toBe(
    narrowest,
  )
})

test('names lose everything but plain letters', () => {
  const names = ['Canción final (v2).MP4', '¿?.mov', 'plain']
  expect(names.map(sanitizeFileName)).toEqual(['Cancion-final-v2.mp4', 'file.mov', 'plain'])
})

// The surplus that is put up with grows with the length: 5.5 s too many are kept on a minute, but
// 2.1 s too many on 5 s are not.
test.each([
  [60_000, 65.5, 65.5],
  [60_000, 75, 60],
  [60_000, Infinity, 60],
  [5000, 6.9, 6.9],
  [5000, 7.1, 5],
])('a recording of %i ms that states %f s lasts %f s', (recordedMs, probed, expected) => {
  const recording = new Blob()
  registerRecordedDuration(recording, recordedMs)
  expect(correctProbedDuration(recording, probed)).toBe(expected)
})
