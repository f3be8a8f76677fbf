import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'
import { skipToken, useQuery } from '@tanstack/react-query'

import { type MediaContext, mediaIdOfStoragePath, useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'

const LOOKUP_TIMEOUT_MS = 8_000

/** The person's own files of a project's media, which play in place of the service's copies. */
export type LocalOriginals = {
  byPath: ReadonlyMap<string, DesktopMediaFile>
  contentHashes: readonly string[]
  /** The service could not be asked about every medium in time. */
  isUnknown: boolean
}

const NONE: LocalOriginals = { byPath: new Map(), contentHashes: [], isUnknown: false }

/** Undefined while the lookup runs. */
export function useLocalOriginals(paths: readonly string[]): LocalOriginals | undefined {
  const { domain } = useDomain()
  const app = useDesktopApp()
  const mediaIds = [...new Set(paths.flatMap((path) => mediaIdOfStoragePath(path) ?? []))].sort()
  const library = app.isDesktopApp && mediaIds.length > 0 ? app.media : undefined
  const { data } = useQuery({
    queryKey: ['local-originals', mediaIds],
    queryFn: library
      ? () => withinTime(findOriginals(domain.getMediaContext(), library, mediaIds, paths))
      : skipToken,
    staleTime: 'static',
    gcTime: 0,
  })
  return library ? data : NONE
}

async function findOriginals(
  media: MediaContext,
  library: DesktopMediaBridge,
  mediaIds: readonly string[],
  paths: readonly string[],
): Promise<LocalOriginals> {
  const found = await Promise.all(
    mediaIds.map(async (mediaId) => {
      const record = await media.get(mediaId).catch(() => undefined)
      const hash = record?.contentHash
      const file = hash ? await library.locate(hash).catch(() => undefined) : undefined
      return { mediaId, isKnown: record !== undefined, hash, file }
    }),
  )
  const files = new Map(found.map(({ mediaId, file }) => [mediaId, file]))
  const byPath = new Map<string, DesktopMediaFile>()
  for (const path of paths) {
    const file = files.get(mediaIdOfStoragePath(path) ?? '')
    if (file) byPath.set(path, file)
  }
  return {
    byPath,
    contentHashes: found.flatMap(({ hash }) => hash ?? []),
    isUnknown: found.some(({ isKnown }) => !isKnown),
  }
}

function withinTime(lookup: Promise<LocalOriginals>): Promise<LocalOriginals> {
  const { promise, resolve } = Promise.withResolvers<LocalOriginals>()
  const timer = setTimeout(() => resolve({ ...NONE, isUnknown: true }), LOOKUP_TIMEOUT_MS)
  return Promise.race([lookup, promise]).finally(() => clearTimeout(timer))
}
