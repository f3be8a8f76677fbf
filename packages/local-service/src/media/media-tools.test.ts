import { copyFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { soundFixture, temporaryFolder, videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createMediaTools } from './media-tools.ts'

const { probe } = createMediaTools(new AbortController().signal)

test.each([
  ['playlist', '#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXTINF:1,\nprivate.ts\n#EXT-X-ENDLIST\n'],
  ['script', 'ffconcat version 1.0\nfile private.ts\n'],
])('a %s that is called a video gives away no other file', async (_, text) => {
  const folder = await temporaryFolder()
  await copyFile(await videoFixture({ extension: '.ts' }), join(folder, 'private.ts'))
  const list = join(folder, 'list.mp4')
  await writeFile(list, text)
  expect(await probe(list)).toBeUndefined()
})

test.each([
  ['.wav', 'pcm_s24le', true],
  ['.wav', 'libmp3lame', false],
  ['.ogg', 'libvorbis', true],
  ['.oga', 'flac', false],
  ['.m4a', 'aac', true],
  ['.m4a', 'alac', false],
])('whether the engine plays a %s file with %s: %s', async (extension, codec, isPlayable) => {
  const file = await soundFixture({ extension, options: ['-c:a', codec] })
  expect(await probe(file)).toMatchObject({ isPlayableSound: isPlayable })
})
