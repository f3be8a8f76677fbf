/*
 * Checks how references become URLs, from signing and its cache to local files and saved paths.
 * The signer is a mock whose expiry is set per test, and time is a plain variable handed in as the
 * clock, so expiry is reached without waiting. The service is made to fail in several tests to
 * show what still resolves without it.
 */
import type { MediaReference, MediaSource } from '@kavrix/editor-document'
import { expect, test, vi } from 'vitest'

import { mediaIdOfStoragePath } from '../../foundation/api/index.ts'
import { createMediaResolver } from './create-media-resolver.ts'
import { createEditorMediaResolver } from './editor-media-resolver.ts'
import { preferLocalFiles } from './local-media.ts'
import { createMediaUrlResolver } from './media-url-resolver.ts'
import { savedStoragePaths } from './storage-paths.ts'

const PATH = 'gs://bucket/media/user/m1/film.mp4'
const FILE = { url: 'kvmedia://here', hash: 'here', sizeBytes: 7 }

const reference = (source: MediaSource): MediaReference => ({ id: 'a', kind: 'video', source })
const stored = reference({ type: 'url', url: PATH, version: '2' })

/**
 * Signs every path it is asked for with the same URL, so the tests tell paths apart by version,
 * not by URL.
 */
const signUntil = (expiry: number) =>
  vi.fn(async (paths: string[]) => {
    const entry = { url: 'https://signed', expiresAt: new Date(expiry).toISOString() }
    return Object.fromEntries(paths.map((path) => [path, entry]))
  })

test('overlapping calls share a request, and a URL serves until five minutes before it expires', async () => {
  let now = 0
  // An expiry of 600000 less the margin of 300000 makes the URL stale at 300000.
  const sign = signUntil(600_000)
  const { resolveReferences } = createMediaUrlResolver(sign, () => now)
  // The second call starts while the first is still signing, so it has to join that request.
  const [first] = await Promise.all([resolveReferences([stored]), resolveReferences([stored])])
  expect(first.refreshAt).toBe(300_000)
  expect(first.resolve(stored)).toEqual({ url: 'https://signed', version: `${PATH}:2` })
  now = 299_999
  // One millisecond before staleness the cached URL still serves, but the refresh time is held at
  // 359999 instead of 300000, to keep a caller from refreshing at once.
  expect((await resolveReferences([stored])).refreshAt).toBe(now + 60_000)
  expect(sign).toHaveBeenCalledOnce()

  // Staleness includes the exact moment, so this call has to sign again.
  now = 300_000
  // The first answer fails and the second lacks the path: a failed request must not block the next
  // one, and an unsigned path must lose its old URL.
  sign.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({})
  await expect(resolveReferences([stored])).rejects.toThrow('offline')
  await resolveReferences([stored])
  // The lookup from the very first call sees the removal, because lookups read the resolver's live
  // cache.
  expect(first.resolve(stored).missing).toBe(`media/resolve did not sign ${PATH}`)
})

test.each<[MediaSource, object]>([
  [{ type: 'url', url: 'https://elsewhere/a.mp4' }, { url: 'https://elsewhere/a.mp4' }],
  [
    { type: 'url', url: 'https://elsewhere/a.mp4', version: '2' },
    { url: 'https://elsewhere/a.mp4', version: 'https://elsewhere/a.mp4:2' },
  ],
  [{ type: 'url', url: PATH }, { missing: 'media/resolve failed: offline' }],
  [
    { type: 'media-storage', contentHash: 'here', url: PATH },
    { url: FILE.url, size: 7 },
  ],
  [
    { type: 'media-storage', contentHash: 'x' },
    { missing: 'Media storage has no record of a (x)' },
  ],
  [
    { type: 'local', contentHash: 'here' },
    { url: FILE.url, version: 'here' },
  ],
  [{ type: 'local', contentHash: 'x' }, { code: 'local-media-missing' }],
])('while the service is away, %j resolves to %j', async (source, expected) => {
  const domain = {
    getMediaContext: () => ({ resolve: () => Promise.reject(new Error('offline')) }),
  }
  // Only the hash `here` is on this computer, so `x` stands for a medium that was moved or
  // deleted.
  const library = { locate: async (hash: string) => (hash === FILE.hash ? FILE : null) }
  const resolver = createEditorMediaResolver(domain, { kind: 'local', library })
  // The stored reference is added so that every row includes a path that needs signing and so
  // meets the failure. The match is partial, so rows name only the fields that matter to them.
  expect((await resolver([reference(source), stored]))(reference(source))).toMatchObject(expected)
})

test('a player finds what is here without the service, and says when it lacks the service', async () => {
  const library = { locate: async () => FILE }
  const sign = vi.fn(() => Promise.reject(new Error('offline')))
  const resolve = createMediaResolver(sign, { kind: 'local', library })
  const logo = reference({ type: 'local', contentHash: 'here' })
  expect((await resolve([logo]))(logo)).toMatchObject({ url: FILE.url })
  expect(sign).not.toHaveBeenCalled()
  // Unlike the editor's resolver, this one lets a signing failure reject the whole call, even with
  // a local find in it.
  await expect(resolve([logo, stored])).rejects.toThrow('offline')
})

test('an original on this computer is not signed', async () => {
  const sign = signUntil(0)
  // The map is keyed by storage path, so the original is found from the URL without a content
  // hash.
  const resolver = preferLocalFiles(new Map([[PATH, FILE]]), createMediaResolver(sign))
  expect((await resolver([stored]))(stored)).toMatchObject({ url: FILE.url })
  expect(sign).not.toHaveBeenCalled()
})

test('paths are found in whatever was saved, and name their medium', () => {
  // Covers a duplicate, an empty entry, a URL that is not a string, and a bucket path without a
  // medium id. Two paths remain, and only the first names a medium.
  const media = [stored, null, { source: { url: 3 } }, stored, { source: { url: 'gs://b/other' } }]
  expect(savedStoragePaths({ media }).map(mediaIdOfStoragePath)).toEqual(['m1', undefined])
  expect(savedStoragePaths('text')).toEqual([])
})
