import type { MediaReference } from '@kavrix/editor-document'
import type { OpenedMedia, ProjectMedia } from '@kavrix/engine'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { createMediaUrlResolver, type ResolveMediaPaths } from '../../media-resolution/index.ts'
import { keepMediaOpen, type MediaOutcome } from './keep-media-open.ts'

const MINUTE_MS = 60_000

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

const references = ['film', 'song'].map((id): MediaReference => ({
  id,
  kind: 'video',
  source: { type: 'url', url: `gs://bucket/${id}` },
}))

/** URLs that hold for ten minutes, and are renewed five minutes before their end. */
function setUp() {
  const service = { isOnline: true, lost: new Set<string>() }
  const resolvePaths: ResolveMediaPaths = async (paths) => {
    if (!service.isOnline) throw new TypeError('Failed to fetch')
    const expiresAt = new Date(Date.now() + 10 * MINUTE_MS).toISOString()
    return Object.fromEntries(
      paths.map((path) => [path, { url: `${path}?${expiresAt}`, expiresAt }]),
    )
  }
  const openMedia = vi.fn(async (wanted: readonly MediaReference[]): Promise<ProjectMedia> => {
    const lost = wanted.filter(({ id }) => service.lost.has(id))
    const found = wanted.filter(({ id }) => !service.lost.has(id))
    const failure = {
      code: 'unreadable-media',
      message: 'Failed to fetch',
      retryable: true,
    } as const
    return {
      media: new Map(found.map(({ id }) => [id, { assetId: id } as OpenedMedia])),
      missingMedia: new Map(lost.map(({ id }) => [id, failure.message])),
      errors: lost.map(({ id }) => ({ ...failure, assetId: id })),
    }
  })
  const outcomes: MediaOutcome[] = []
  const start = () =>
    onTestFinished(
      keepMediaOpen({
        references,
        resolver: createMediaUrlResolver(resolvePaths),
        openMedia,
        onFailures: () => {},
        onOutcome: (outcome) => outcomes.push(outcome),
      }),
    )
  const newest = () => {
    const { opened, failure } = outcomes.at(-1)!
    return failure ?? { open: [...opened!.media.keys()], missing: [...opened!.missingMedia.keys()] }
  }
  return { service, openMedia, outcomes, newest, start }
}

test('open media outlive a renewal that fails, which is tried again a minute later', async () => {
  const { service, openMedia, outcomes, newest, start } = setUp()
  start()
  await vi.advanceTimersByTimeAsync(4 * MINUTE_MS)
  expect(openMedia).toHaveBeenCalledOnce()
  service.isOnline = false
  await vi.advanceTimersByTimeAsync(1.5 * MINUTE_MS)
  expect(outcomes).toHaveLength(1)
  service.isOnline = true
  service.lost.add('song')
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(openMedia).toHaveBeenCalledTimes(2)
  expect(newest()).toEqual({ open: ['film', 'song'], missing: [] })
})

test('a medium that the network kept back is opened a minute later', async () => {
  const { service, newest, start } = setUp()
  service.lost.add('song')
  start()
  await vi.advanceTimersByTimeAsync(0)
  expect(newest()).toEqual({ open: ['film'], missing: ['song'] })
  service.lost.clear()
  await vi.advanceTimersByTimeAsync(MINUTE_MS)
  expect(newest()).toEqual({ open: ['film', 'song'], missing: [] })
})

test('an opening that fails at first says why', async () => {
  const { service, newest, start } = setUp()
  service.isOnline = false
  start()
  await vi.advanceTimersByTimeAsync(0)
  expect(newest()).toBe('Failed to fetch')
})
