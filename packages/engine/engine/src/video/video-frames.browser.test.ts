import { expect, test } from 'vitest'

import { openVideoIndex } from '../containers/index.ts'
import type { VideoAsset } from '../containers/index.ts'
import { media, sourceOf } from '../testing/browser-media.ts'
import { createCanvasCopier, numberShownBy } from '../testing/canvas-copier.ts'
import { createVideoFrameStore, waitForVideoFrame } from './index.ts'

const open = async (fixture: Parameters<typeof media.videoFixture>[0]): Promise<VideoAsset> => {
  const source = sourceOf(await media.videoFixture(fixture))
  return openVideoIndex({ assetId: 'clip', key: source.id, source })
}

test('any frame', async () => {
  const asset = await open({ seconds: 20 })
  const { copyFrame } = createCanvasCopier()
  const store = createVideoFrameStore({ decoding: 'latency', copyFrame })
  const copy = { width: 320, height: 180 }
  for (const frameNumber of [317, 5, 599, 318, 0]) {
    const { frame, error } = await waitForVideoFrame(
      store,
      { asset, frameNumber, copies: [copy], caller: 'test' },
      { now: () => performance.now() },
    )
    if (error) throw error
    expect(numberShownBy([...frame!.copies.values()][0]!)).toBe(frameNumber)
  }
})
