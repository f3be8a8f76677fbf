/*
 * Checks that titles and hosted names become usable file names within the length limit and with a
 * fitting extension.
 */
import { expect, test } from 'vitest'

import { downloadFileName, videoFileNameOf } from './video-file-name.ts'

// With 4 bytes for ".mp4", 251 remain. The emoji takes 4 bytes, so 62 whole ones fit, using 248.
test.each([
  ['Summer trip', 'Summer trip.mp4'],
  [' ', 'video.mp4'],
  ['Q1/Q2\\Q3', 'Q1-Q2-Q3.mp4'],
  ['a'.repeat(300), `${'a'.repeat(251)}.mp4`],
  ['🎬'.repeat(100), `${'🎬'.repeat(62)}.mp4`],
])('case %#: a title becomes a name that a file can have', (title, name) => {
  expect(videoFileNameOf(title)).toBe(name)
})

test.each([
  ['My clip', 'a.mov', 'My clip.mov'],
  ['My clip.webm', 'a.mov', 'My clip.webm'],
  ['Live at 10.30', 'a', 'Live at 10.30.mp4'],
  ['A day in St.Paul', 'a.mp4', 'A day in St.Paul.mp4'],
  [undefined, 'a b.mp4', 'a b.mp4'],
])('the download of %j from %s is a file that opens', (name, hostedName, saved) => {
  expect(downloadFileName(name, hostedName)).toBe(saved)
})
