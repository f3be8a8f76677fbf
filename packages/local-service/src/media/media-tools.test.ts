import { soundFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createMediaTools } from './media-tools.ts'

test.each([
  ['.wav', 'pcm_s24le', true],
  ['.wav', 'libmp3lame', false],
  ['.ogg', 'libvorbis', true],
  ['.oga', 'flac', false],
  ['.m4a', 'aac', true],
  ['.m4a', 'alac', false],
])('whether the engine plays a %s file with %s: %s', async (extension, codec, isPlayable) => {
  const { probe } = createMediaTools(new AbortController().signal)
  const file = await soundFixture({ extension, options: ['-c:a', codec] })
  expect(await probe(file)).toMatchObject({ isPlayableSound: isPlayable })
})
