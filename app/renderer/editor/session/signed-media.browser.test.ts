/*
 * Tests which media a renewal opens anew and when renewals run. The first two tests open a real
 * picture and steer the resolver through a variable that they change between renewals. The third
 * replaces the renewal with a mock and moves fake timers, so only the timing is under test.
 */
import type { pictureFixture } from '@kavrix/desktop-media/testing'
import type { MediaReference } from '@kavrix/editor-document'
import type { ProjectMedia } from '@kavrix/engine'
import { expect, test, vi } from 'vitest'
import { commands } from 'vitest/browser'

import { createSignedMediaResolver, startMediaRenewal } from './signed-media.ts'

const fixtures = commands as unknown as { pictureFixture: typeof pictureFixture }

const references = ['signed', 'local'].map((id): MediaReference => ({
  id,
  kind: 'image',
  source: { type: 'url', url: `gs://b/${id}` },
}))

test('only media whose signed URL has changed are opened anew', async () => {
  const url = await fixtures.pictureFixture()
  let signature = 1
  // The signature sits in the URL's fragment, so the string changes while the picture stays
  // loadable. Both URLs change, but the version 'hash' does not begin with a storage path, so the
  // local medium is not tracked.
  const { resolve, renew } = createSignedMediaResolver(async () => ({ id }) => ({
    url: `${url}#${signature}`,
    version: id === 'signed' ? 'gs://b/signed' : 'hash',
  }))
  const renewedIds = async () => [
    ...(await renew(references, new AbortController().signal)).media.keys(),
  ]
  // Calling the look-up for each reference is what records its URL; resolving alone records
  // nothing.
  references.forEach(await resolve(references))
  expect(await renewedIds()).toEqual([])
  signature = 2
  expect(await renewedIds()).toEqual(['signed'])
  // The second signature was recorded when the medium opened, so nothing differs now.
  expect(await renewedIds()).toEqual([])
})

test('a medium that did not open is opened by the first renewal that finds it', async () => {
  const url = await fixtures.pictureFixture()
  let isOnline = false
  const { resolve, retryLater, renew } = createSignedMediaResolver(
    async () => () => (isOnline ? { url } : { missing: 'offline', code: 'unresolved-media' }),
  )
  references.forEach(await resolve(references))
  // Only this id is marked, so 'signed' is not opened below although it too can be found once
  // online.
  retryLater('local')
  const renewed = async () => {
    const { media, errors } = await renew(references, new AbortController().signal)
    return [[...media.keys()], errors]
  }
  expect(await renewed()).toEqual([[], []])
  isOnline = true
  expect(await renewed()).toEqual([['local'], []])
  expect(await renewed()).toEqual([[], []])
})

test('media are renewed a minute after the last renewal, also after one that failed', async () => {
  vi.useFakeTimers()
  const closing = new AbortController()
  // Left pending, it keeps the first renewal under way while the clock moves on.
  const renewal = Promise.withResolvers<{ media: ProjectMedia['media']; errors: [] }>()
  const renew = vi.fn(() => renewal.promise)
  const [onRenewed, onFailure] = [vi.fn<() => void>(), vi.fn<() => void>()]
  const { signal } = closing
  startMediaRenewal({ renewal: { renew }, openedMedia: () => [], onRenewed, onFailure, signal })
  try {
    await vi.advanceTimersByTimeAsync(59_999)
    expect(renew).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(180_000)
    // Three minutes pass with one call, as the next timer is set only once a renewal has settled.
    expect(renew).toHaveBeenCalledOnce()
    renewal.reject(new Error('offline'))
    // The rejection starts a new minute, and this stops one millisecond short of its end.
    await vi.advanceTimersByTimeAsync(59_999)
    expect(onFailure).toHaveBeenCalledOnce()
    renew.mockResolvedValue({ media: new Map(), errors: [] })
    await vi.advanceTimersByTimeAsync(60_000)
    expect(onRenewed).toHaveBeenCalledOnce()
    closing.abort()
    await vi.advanceTimersByTimeAsync(600_000)
    expect(renew).toHaveBeenCalledTimes(2)
  } finally {
    vi.useRealTimers()
  }
})
