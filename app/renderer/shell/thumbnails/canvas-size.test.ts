/*
 * Checks which canvas size a list of media leads to.
 */
import { expect, test } from 'vitest'

import { canvasSizeForMedia } from './canvas-size.ts'

// 1366 / 16 rounds to 85, giving 1360x765. A 4:3 video is near neither target ratio and keeps its
// size.
test.each([
  [1366, 768, '1360x765'],
  [1080, 1920, '1080x1920'],
  [1440, 1080, '1440x1080'],
])('a project made from a video of %ix%i is %s', (width, height, expected) => {
  const media = [{ mediaType: 'audio' }, { mediaType: 'video', width, height }]
  const size = canvasSizeForMedia(media, undefined)!
  expect(`${size.width}x${size.height}`).toBe(expected)
  expect(canvasSizeForMedia(media, { width: 10, height: 20 })).toEqual({ width: 10, height: 20 })
  expect(canvasSizeForMedia(media.slice(0, 1), { width: 10, height: 20 })).toBeUndefined()
})
