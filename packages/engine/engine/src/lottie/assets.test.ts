/*
 * Covers the loading of Lottie documents, with refusals and image addresses, and the choice of a
 * frame for a time under each wrap mode.
 */
import { expect, test } from 'vitest'

import { loadLottieAsset, lottieFrameAt } from './index.ts'
import { lottieOf } from './testing/index.ts'

test.each([
  [null, 'Invalid Lottie JSON'],
  [lottieOf([], { h: '40' }), 'Invalid Lottie h'],
  [lottieOf([], { op: 0 }), 'Invalid Lottie dimensions or frame range'],
  [lottieOf([], { fr: 0 }), 'Invalid Lottie dimensions or frame range'],
])('a document is refused (%#)', async (document, message) => {
  await expect(loadLottieAsset(document)).rejects.toThrow(message)
})

test("images are found beside the document's address, in a copy of it", async () => {
  const assets = [
    { u: 'images/', p: 'a.png' },
    { e: 1, u: 'x/', p: 'data:,' },
  ]
  const asset = await loadLottieAsset('https://cdn.example/set/a.json', async () =>
    lottieOf([], { assets }),
  )
  expect(asset).toMatchObject({
    durationSeconds: 1,
    data: { assets: [{ u: '', p: 'https://cdn.example/set/images/a.png' }, assets[1]] },
  })
  // The caller's own assets keep their relative names.
  expect(assets[0]!.p).toBe('a.png')
})

test.each([
  [2.5, [15, 45, 59.999, 'empty']],
  [2, [0, 59.999, 59.999, 'empty']],
  [-0.5, [45, 15, 0, 'empty']],
  [1, [30, 30, 30, 30]],
])('the frame at %d s follows the wrap mode', (seconds, frames) => {
  // From 10 to 70 there are 60 frames, counted from 0. At 2.5 s the time is at frame 75: repeating
  // gives 15, going back gives 45, and without a mode the picture rests just before the end.
  const asset = { data: { fr: 30, ip: 10, op: 70 } }
  const wraps = ['repeat', 'ping_pong', undefined, 'empty'] as const
  expect(wraps.map((wrap) => lottieFrameAt(asset, seconds, wrap))).toEqual(frames)
})
