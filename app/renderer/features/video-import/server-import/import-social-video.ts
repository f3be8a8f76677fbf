/*
 * Starts an import on the service, seeds the progress cache for the new media and records an
 * analytics event. The order matters: the cache key needs the media id from the answer, and a
 * refused import throws before anything is seeded or tracked. Live events write to the same cache
 * entry, so the seed must not overwrite newer progress.
 */
import type { QueryClient } from '@tanstack/react-query'

import { trackEvent } from '../../../foundation/analytics/index.ts'
import type {
  ChannelVideo,
  Domain,
  SocialImportStart,
  SocialNetwork,
} from '../../../foundation/api/index.ts'
import {
  type ImportProgress,
  socialImportProgressQueryKey,
} from '../../../foundation/live-events/index.ts'
import { isTwitchClipLink, parseVideoLink } from '../links/index.ts'

export type ImportRange = { startMs: number; endMs: number }

/**
 * A video is named either by its network and id or by a link. Without `range` the whole video is
 * meant.
 */
export type ImportRequest = { range?: ImportRange } & (
  | { source: 'video'; network: SocialNetwork; videoId: string; kind?: ChannelVideo['kind'] }
  | { source: 'url'; url: string }
)

/** The service answers at once with the video's future media id, and fetches the video meanwhile. */
export async function importSocialVideo(
  domain: Domain,
  cache: QueryClient,
  request: ImportRequest,
  projectId?: string,
  durationMs?: number | null,
): Promise<SocialImportStart> {
  const socials = domain.getSocialsContext()
  const options = { projectId, range: request.range }
  const started = await (request.source === 'url'
    ? socials.importFromUrl(request.url, options)
    : socials.importVideo(request.network, request.videoId, { ...options, kind: request.kind }))
  const { importId, mediaId, status } = started
  // The service may answer that the video is already imported; then the progress starts at its
  // end.
  const percent = status === 'IMPORTED' ? 100 : 0
  // Gives the progress entry a value before the first live event. An entry left by another import
  // of the same media has a different `importId` and is replaced.
  const seed = { importId, status, percent, code: null, eventAt: Date.now(), posterUrl: null }
  // A live event that overtook the answer knows more.
  cache.setQueryData<ImportProgress>(socialImportProgressQueryKey(mediaId), (known) =>
    known?.importId === importId ? known : seed,
  )
  trackImportMediaAdded(request, durationMs)
  return started
}

/**
 * Gives undefined for a link that is not recognised, and then nothing is tracked. Whether a Twitch
 * video is a clip is read from the address for a link, and from `kind` for a picked video.
 */
function mediaSourceOf(request: ImportRequest) {
  const isLink = request.source === 'url'
  const network = isLink ? parseVideoLink(request.url)?.source : request.network
  if (network === undefined || network === 'youtube') return network
  return (isLink ? isTwitchClipLink(request.url) : request.kind === 'clip')
    ? 'twitch_clip'
    : 'twitch_vod'
}

function trackImportMediaAdded(request: ImportRequest, videoMs?: number | null): void {
  const source = mediaSourceOf(request)
  if (!source) return
  // The imported part counts, not the whole video: from 90,000 to 2,760,000 ms is 2,670,000 ms.
  const durationMs = request.range ? request.range.endMs - request.range.startMs : videoMs
  // An unknown or zero length is left out of the payload, as is that of a clip; spreading a falsy
  // value adds no field.
  trackEvent({
    eventName: 'media_added',
    payload: {
      media_source: source,
      ...(durationMs && source !== 'twitch_clip' && { source_duration_ms: durationMs }),
    },
  })
}
