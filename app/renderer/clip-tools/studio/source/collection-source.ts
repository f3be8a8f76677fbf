import { type Query, skipToken, useQuery } from '@tanstack/react-query'

import { type MediaRecord, toGsUrl, useDomain } from '../../../foundation/api/index.ts'
import { SILENT_QUERY } from '../../silent-query.ts'

export const TRANSCRIPT_STALE_MS = 30 * 60_000

const TRANSCODING_POLL_MS = 5_000
const MAX_TRANSCODING_POLLS = 720
const RENEWAL_LEAD_MS = 300_000
const MIN_REFRESH_MS = 10_000

type CollectionSource = { media: MediaRecord | null; isAdvanced: boolean }

/** The video that a run was given, read again while it transcodes and before its addresses expire. */
export function useCollectionSource(runId: string | null | undefined) {
  const { domain } = useDomain()
  async function read(id: string): Promise<CollectionSource> {
    const { brief } = await domain.getAgentRunsContext().get(id)
    const media = brief.media[0] ? await domain.getMediaContext().get(brief.media[0]) : null
    return { media, isAdvanced: brief.level === 'advanced' }
  }
  const refreshMs = ({ state }: Query<CollectionSource>) =>
    sourceRefreshMs(state.data?.media, state.dataUpdateCount, state.dataUpdatedAt)
  return useQuery<CollectionSource>({
    queryKey: ['collection-source', runId],
    queryFn: runId ? () => read(runId) : skipToken,
    ...SILENT_QUERY,
    staleTime: refreshMs,
    refetchInterval: refreshMs,
  })
}

/** Counted from the fetch: a value that shrank with every render would restart the timer. */
export function sourceRefreshMs(
  media: Pick<MediaRecord, 'playback' | 'transcoding' | 'url'> | null | undefined,
  fetchCount: number,
  fetchedAt: number,
): number {
  const isTranscoding = media && !media.playback && media.transcoding?.status !== 'FAILED'
  if (isTranscoding && fetchCount < MAX_TRANSCODING_POLLS) return TRANSCODING_POLL_MS
  const expiries = [media?.playback?.url, media?.url].flatMap((url) => (url && expiryOf(url)) || [])
  if (expiries.length === 0) return TRANSCRIPT_STALE_MS
  return Math.max(MIN_REFRESH_MS, Math.min(...expiries) - RENEWAL_LEAD_MS - fetchedAt)
}

function expiryOf(url: string): number | undefined {
  const query = URL.parse(url)?.searchParams
  const seconds = Number(query?.get('X-Goog-Expires'))
  const signedAt = Date.parse(
    query?.get('X-Goog-Date')?.replace(/^(\d{4})(..)(..)T(..)(..)(..)Z$/, '$1-$2-$3T$4:$5:$6Z') ??
      '',
  )
  return seconds > 0 && !Number.isNaN(signedAt) ? signedAt + seconds * 1000 : undefined
}

/** Null for an object in storage whose address is not signed. */
export function playableSourceUrl(media: MediaRecord | null | undefined): string | null {
  if (media?.playback) return media.playback.url
  if (!media?.url) return null
  return toGsUrl(media.url) && expiryOf(media.url) === undefined ? null : media.url
}

export function sourceVideoClip(
  media: MediaRecord | null,
  range: { startTime: number; endTime: number } | null,
) {
  const mediaUrl = playableSourceUrl(media)
  const mediaDuration = (media?.durationMs ?? 0) / 1000
  if (!media || !mediaUrl || mediaDuration <= 0) return null
  return {
    id: `source-${media.mediaId}`,
    trackId: 'main',
    startTime: 0,
    mediaItemId: media.mediaId,
    mediaUrl,
    audioWaveUrl: media.playback?.waveformUrl ?? undefined,
    thumbnailUrl: media.playback?.posterUrl ?? undefined,
    mediaType: 'video',
    width: media.width ?? undefined,
    height: media.height ?? undefined,
    mediaDuration,
    trimStart: range?.startTime ?? 0,
    duration: range ? range.endTime - range.startTime : mediaDuration,
    transition: 'cut',
    importedAt: 0,
  } as const
}
