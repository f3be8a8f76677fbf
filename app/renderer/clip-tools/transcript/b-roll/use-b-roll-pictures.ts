/*
 * Finds a showable URL for the picture of each B-roll clip and hands them out keyed by clip id.
 * The media references are gathered from the clips, resolved together in one query and kept by
 * reference id; a memo then joins those URLs back to the clips. Clips that share a reference
 * therefore share its URL.
 */
import type { MediaReference } from '@kavrix/editor-document'
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'

import { createMediaResolver } from '../../../editor/media-resolution/index.ts'
import type { BrollClip } from '../../../editor/media/b-roll-clips.ts'
import { useDomain } from '../../../foundation/api/index.ts'
import { usePlatformMediaStorage } from '../../../foundation/desktop-app/index.ts'
import { SILENT_QUERY } from '../../silent-query.ts'

const PICTURES_STALE_MS = 600_000

export type BrollPicture = { kind: string; url: string }

/** By clip id. */
export function useBrollPictures(brolls: readonly BrollClip[]): ReadonlyMap<string, BrollPicture> {
  const { domain } = useDomain()
  const storage = usePlatformMediaStorage()
  // The set compares objects by identity, so equal but separate references both stay; the map
  // built in urlsOf folds them by id.
  const references = [...new Set(brolls.flatMap(({ picture }) => picture ?? []))]
  // New references make a new key, and the previous URLs stand in until the new ones arrive, so
  // pictures already shown do not vanish.
  const { data: urls } = useQuery({
    queryKey: ['broll-pictures', references],
    queryFn: async () => {
      const resolve = createMediaResolver(domain.getMediaContext().resolve, storage)
      return urlsOf(references, await resolve(references))
    },
    enabled: references.length > 0,
    ...SILENT_QUERY,
    staleTime: PICTURES_STALE_MS,
    placeholderData: keepPreviousData,
  })
  return useMemo(() => {
    const pictures = new Map<string, BrollPicture>()
    for (const { clipId, picture } of brolls) {
      const url = picture && urls?.get(picture.id)
      // A clip without a picture, or with one not resolved yet, gets no entry.
      if (picture && url) pictures.set(clipId, { kind: picture.kind, url })
    }
    return pictures
  }, [brolls, urls])
}

function urlsOf(
  references: readonly MediaReference[],
  lookUp: Awaited<ReturnType<ReturnType<typeof createMediaResolver>>>,
): ReadonlyMap<string, string> {
  return new Map(
    references.flatMap((reference) => {
      const resolution = lookUp(reference)
      // Missing media is dropped here, so one lost file does not cost the others their pictures.
      return resolution.missing === undefined ? [[reference.id, resolution.url] as const] : []
    }),
  )
}
