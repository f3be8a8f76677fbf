import { expect, test } from 'vitest'

import { videoFileNameOf } from './video-file-name.ts'

test.each([
  ['Summer trip', 'Summer trip.mp4'],
  [' ', 'video.mp4'],
  ['Q1/Q2\\Q3', 'Q1-Q2-Q3.mp4'],
  ['a'.repeat(300), `${'a'.repeat(251)}.mp4`],
  ['🎬'.repeat(100), `${'🎬'.repeat(62)}.mp4`],
])('case %#: a title becomes a name that a file can have', (title, name) => {
  expect(videoFileNameOf(title)).toBe(name)
})
