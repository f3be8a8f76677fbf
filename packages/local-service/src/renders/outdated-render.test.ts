import { temporaryFolder, videoFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import type { StoredMedia } from '../media/media-record.ts'
import { listOriginal } from '../testing/test-media.ts'
import { isOutdated } from './outdated-render.ts'
import type { StoredRender } from './stored-render.ts'

const TALK = { mediaId: 'talk', contentHash: 'copy' } as StoredMedia

test.each<[string, boolean, Partial<StoredRender>]>([
  ['that shows a copy', true, { copies: ['talk'] }],
  ['of which an earlier version noted no media', true, {}],
  ['that shows something else', false, { copies: ['music'] }],
  ['that reads its files only now', false, { status: 'QUEUED' }],
])('once an original is here, a render %s is outdated: %s', async (_, expected, fields) => {
  const userDataFolder = await temporaryFolder()
  await listOriginal(userDataFolder, 'copy', await videoFixture())
  const media = {
    get: (mediaId: string) => (mediaId === 'talk' ? TALK : undefined),
    allOf: () => [TALK],
  }
  const render = { userId: 'someone', status: 'READY', ...fields } as StoredRender
  expect(await isOutdated(render, { media, userDataFolder })).toBe(expected)
})
