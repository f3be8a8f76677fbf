/*
 * Turns storage paths into signed URLs, caching them and sharing requests between overlapping
 * calls. A call signs the stale paths nobody has asked for yet, waits for those already in flight,
 * and returns a lookup over the shared cache with a time to refresh. Because that cache is live,
 * an older lookup also gives URLs signed later. References without a storage path need no signing
 * and are answered directly.
 */
import type { MediaReference } from '@kavrix/editor-document'
import type { MediaResolution } from '@kavrix/engine'

import { mediaStoragePath, storagePathsOf } from './storage-paths.ts'

/**
 * Leaves a URL five minutes of validity when it is counted as stale, so work begun just before
 * that can still finish.
 */
const FRESHNESS_MARGIN_MS = 300_000

/**
 * Lower bound on the time until the next refresh, which keeps short-lived URLs from causing a
 * tight loop.
 */
export const mediaUrlMinRefreshMs = 60_000

/** A path that the answer lacks was not signed. */
export type ResolveMediaPaths = (
  paths: string[],
) => Promise<Record<string, { url: string; expiresAt: string }>>

export type MediaLookup = (reference: MediaReference) => MediaResolution

export type MediaResolver = (
  references: readonly MediaReference[],
  options?: { signal?: AbortSignal },
) => Promise<MediaLookup>

export type MediaUrlResolver = {
  /** `refreshAt` is in milliseconds since the epoch. */
  resolveReferences: (
    references: readonly MediaReference[],
  ) => Promise<{ refreshAt?: number; resolve: MediaLookup }>
}

type SignedUrls = Map<string, { url: string; staleAt: number }>

export const unresolved = (missing: string): MediaResolution => ({
  missing,
  code: 'unresolved-media',
})

/** The engine keeps media by their versions, and any two files may both be at their second. */
export const versionAt = (place: string, version: string | undefined): string =>
  version ? `${place}:${version}` : place

function lookUp(signed: SignedUrls, reference: MediaReference): MediaResolution {
  const { id, source } = reference
  const path = mediaStoragePath(reference)
  const version = source.type === 'local' ? undefined : source.version
  if (path === undefined) {
    if (source.type === 'url') return { url: source.url, version: versionAt(source.url, version) }
    return unresolved(`${id} is a ${source.type} reference, not a bucket path`)
  }
  const url = signed.get(path)?.url
  if (url === undefined) return unresolved(`media/resolve did not sign ${path}`)
  // The version is built from the path, not the signed URL, so a new signature does not make the
  // same file look changed.
  return { url, version: versionAt(path, version) }
}

/** Signs many paths in one call, and keeps each URL until shortly before it expires. */
export function createMediaUrlResolver(
  resolvePaths: ResolveMediaPaths,
  clock: () => number = Date.now,
): MediaUrlResolver {
  const signed: SignedUrls = new Map()
  const inFlight = new Map<string, Promise<void>>()

  async function sign(paths: string[]): Promise<void> {
    const answer = await resolvePaths(paths)
    for (const path of paths) {
      const entry = answer[path]
      // An unreadable date parses to NaN and becomes 0, so the URL serves the current call but is
      // stale for the next one.
      const expiresAt = (entry && Date.parse(entry.expiresAt)) || 0
      if (entry) signed.set(path, { url: entry.url, staleAt: expiresAt - FRESHNESS_MARGIN_MS })
      else signed.delete(path)
    }
  }

  function startSigning(paths: string[]): void {
    // The paths are released on failure too, otherwise later calls would keep waiting on a
    // rejected request. The clean-up runs asynchronously, after the loop below has registered
    // them.
    const request = sign(paths).finally(() => paths.forEach((path) => inFlight.delete(path)))
    for (const path of paths) inFlight.set(path, request)
  }

  return {
    async resolveReferences(references) {
      const now = clock()
      const paths = storagePathsOf(references)
      // A path never signed takes `now` as its stale time and so counts as stale.
      const stale = paths.filter((path) => (signed.get(path)?.staleAt ?? now) <= now)
      const unasked = stale.filter((path) => !inFlight.has(path))
      if (unasked.length > 0) startSigning(unasked)
      // Waits on other calls' requests as well as its own, so one failed request rejects every
      // call that needs it.
      await Promise.all(stale.flatMap((path) => inFlight.get(path) ?? []))
      const staleAts = paths.flatMap((path) => signed.get(path)?.staleAt ?? [])
      // The earliest stale time decides, but not sooner than a minute from now: stale at 300000
      // with the clock at 299999 gives 359999. With no signed path the minimum is Infinity, and
      // the field is left out below.
      const refreshAt = Math.max(Math.min(...staleAts), now + mediaUrlMinRefreshMs)
      return {
        ...(staleAts.length > 0 && { refreshAt }),
        resolve: (reference) => lookUp(signed, reference),
      }
    },
  }
}
