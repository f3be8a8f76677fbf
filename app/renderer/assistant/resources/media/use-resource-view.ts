import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { mediaQueryOptions, useRetryTranscoding } from '../../../features/uploads/index.ts'
import { type MediaRecord, useDomain } from '../../../foundation/api/index.ts'
import { resourceChipState } from './media-chip-state.ts'
import { displayKindOf } from './media-names.ts'
import { useImportStatus, useRetryImport } from './use-import-status.ts'

function useSeededMedia(mediaId: string, seed?: MediaRecord): MediaRecord | undefined {
  const { domain } = useDomain()
  // An image is shown from its own address, which a conversation may not bring.
  const isComplete =
    seed?.status === 'READY' &&
    Boolean(seed.playback) &&
    displayKindOf(seed.contentKind, seed.contentType) !== 'image'
  return useQuery({
    ...mediaQueryOptions(domain, mediaId),
    initialData: seed,
    staleTime: isComplete ? Infinity : 0,
  }).data
}

/** What there is to show of a media item; the seed is the conversation's record of it. */
export function useResourceView(mediaId: string, seed?: MediaRecord) {
  const { t } = useTranslation('assistant')
  const record = useSeededMedia(mediaId, seed)
  const progress = useImportStatus(mediaId, record)
  const retryImport = useRetryImport(mediaId)
  const retryTranscoding = useRetryTranscoding()

  const state = resourceChipState(record, progress)
  const mediaKind = displayKindOf(record?.contentKind, record?.contentType)
  const poster = record?.playback?.posterUrl ?? record?.posterUrl ?? seed?.posterUrl ?? null
  const playback = record?.playback?.url ?? null
  const src = mediaKind === 'image' ? (poster ?? playback) : poster
  const importId = progress?.importId ?? record?.import?.importId
  return {
    name: record?.name ?? seed?.fileName ?? record?.fileName ?? t('chip.unnamed'),
    state,
    src,
    mediaKind,
    kind: src ? ('image' as const) : mediaKind,
    playUrl: mediaKind === 'image' ? (playback ?? poster) : playback,
    retry: () => {
      if (state.kind !== 'import-failed') retryTranscoding.mutate(mediaId)
      else if (importId) retryImport.mutate(importId)
    },
  }
}
