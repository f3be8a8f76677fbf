import type { pictureFixture } from '@kavrix/desktop-media/testing'
import type { MediaReference } from '@kavrix/editor-document'
import { expect, test } from 'vitest'
import { commands } from 'vitest/browser'

import { createSignedMediaResolver } from './signed-media.ts'

const fixtures = commands as unknown as { pictureFixture: typeof pictureFixture }

const references = ['signed', 'local'].map((id): MediaReference => ({
  id,
  kind: 'image',
  source: { type: 'url', url: `gs://b/${id}` },
}))

test('only media whose signed URL has changed are opened anew', async () => {
  const url = await fixtures.pictureFixture()
  let signature = 1
  const { resolve, renew } = createSignedMediaResolver(async () => ({ id }) => ({
    url: `${url}#${signature}`,
    version: id === 'signed' ? 'gs://b/signed' : 'hash',
  }))
  const renewedIds = async () => [
    ...(await renew(references, new AbortController().signal)).media.keys(),
  ]
  references.forEach(await resolve(references))
  expect(await renewedIds()).toEqual([])
  signature = 2
  expect(await renewedIds()).toEqual(['signed'])
  expect(await renewedIds()).toEqual([])
})
