import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'

import type { BrollClip } from '../../../editor/media/b-roll-clips.ts'
import { useDomain } from '../../../foundation/api/index.ts'

const PICTURES_STALE_MS = 600_000

export type BrollPicture = { kind: string; url: string }

/** By clip id. */
export function useBrollPictures(brolls: readonly BrollClip[]): ReadonlyMap<string, BrollPicture> {
  const { domain } = useDomain()
  const paths = [...new Set(brolls.flatMap(({ picture }) => picture?.bucketPath ?? []))].sort()
  const { data: signed } = useQuery({
    queryKey: ['broll-pictures', paths],
    queryFn: () => domain.getMediaContext().resolve(paths),
    enabled: paths.length > 0,
    staleTime: PICTURES_STALE_MS,
    placeholderData: keepPreviousData,
  })
  return useMemo(() => {
    const pictures = new Map<string, BrollPicture>()
    for (const { clipId, picture } of brolls) {
      const url = picture?.bucketPath ? signed?.[picture.bucketPath]?.url : picture?.url
      if (picture && url && /^https?:/.test(url)) pictures.set(clipId, { kind: picture.kind, url })
    }
    return pictures
  }, [brolls, signed])
}
