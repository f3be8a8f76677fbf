import { copyFile, rm, truncate, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder, videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import type { StoredMedia } from '../media/media-record.ts'
import type { StoredObject } from '../storage/object-store.ts'
import { listOriginal } from '../testing/test-media.ts'
import { openOriginals } from './local-originals.ts'
import { createRenderSources } from './render-sources.ts'

const COPY: StoredObject = {
  path: 'media/copy',
  file: 'copy',
  contentType: 'video/mp4',
  sizeBytes: 1,
  createdAt: '',
}
const MEDIUM = { mediaId: 'talk', source: COPY.path, contentHash: 'copy' } as StoredMedia

const overwrite = async (path: string): Promise<void> => writeFile(path, 'no video')

test.each<[string, boolean, string, (path: string, folder: string) => Promise<void>]>([
  ['an unchanged original', true, '0', async () => {}],
  ['the copy of an original that has gone', false, '0', (path) => rm(path)],
  ['the copy of an original of another size', false, '0', (path) => truncate(path, 100)],
  ['the copy of an original that begins later', false, '0.1', async () => {}],
  [
    'the copy of what is no video any more',
    false,
    '0',
    async (path, folder) => {
      await overwrite(path)
      await listOriginal(folder, 'copy', path)
    },
  ],
  [
    'the copy where the lists are damaged',
    false,
    '0',
    (_, folder) => overwrite(join(folder, 'media-registry.json')),
  ],
])('a render reads %s', async (_, isOriginal, start, change) => {
  const folder = await temporaryFolder()
  const original = join(folder, 'talk.mp4')
  await copyFile(await videoFixture({ options: ['-output_ts_offset', start] }), original)
  await listOriginal(folder, 'copy', original)
  await change(original, folder)
  const { of } = createRenderSources('someone', {
    media: { allOf: () => [MEDIUM] },
    storage: { ready: async () => COPY, fileOf: ({ file }) => file },
    findOriginal: await openOriginals(folder),
  })
  expect((await of(COPY.path))?.file).toBe(isOriginal ? original : 'copy')
})
