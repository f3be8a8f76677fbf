/*
 * Describes the pages of the import sheet and maps a refused import to the page where the person
 * can go on. What is known of the video comes from a channel's list or from the caller, and
 * details in the error may complete it. A null result means that no page helps, which leaves the
 * caller to report the failure in another way.
 */
import { type ChannelVideo, SocialImportError } from '../../../foundation/api/index.ts'
import type { VideoLinkSource } from '../links/index.ts'
import type { ImportRequest } from './import-social-video.ts'

/** What is known of the video that is being imported. */
export type ImportVideo = {
  title: string | null
  thumbnailUrl: string | null
  durationMs: number | null
  youtubeId: string | null
}

/**
 * The starting point for a pasted link, of which at first nothing is known.
 */
export const EMPTY_IMPORT_VIDEO: ImportVideo = {
  title: null,
  thumbnailUrl: null,
  durationMs: null,
  youtubeId: null,
}

/** A page of the import sheet. */
export type ImportStep =
  | { page: 'sources' }
  | { page: 'connect'; network: VideoLinkSource; isRefusal: boolean }
  | { page: 'picker'; network: VideoLinkSource }
  | { page: 'range'; request: ImportRequest; video: ImportVideo; maxDurationMs: number | null }
  | { page: 'link'; isUnsupported: boolean }
  | { page: 'original-file'; video: ImportVideo }

/**
 * `||` and not `??`, so that an empty thumbnail address and a length of 0 also count as unknown
 * and become null.
 */
export function importVideoOf(network: VideoLinkSource, video: ChannelVideo): ImportVideo {
  return {
    title: video.title,
    thumbnailUrl: video.thumbnailUrl || null,
    durationMs: video.durationMs || null,
    youtubeId: network === 'youtube' ? video.id : null,
  }
}

/** The page on which a refused import can be put right, where there is one. */
export function importErrorToPage(
  error: unknown,
  request: ImportRequest,
  video: ImportVideo,
): ImportStep | null {
  if (!(error instanceof SocialImportError)) return null
  const { details } = error
  // Details of the error win over what the caller knew; the caller's values fill in only for
  // fields that are undefined.
  const {
    title = video.title,
    thumbnailUrl = video.thumbnailUrl,
    durationMs = video.durationMs,
  } = details
  switch (error.code) {
    case 'NEEDS_ORIGINAL_FILE':
      return { page: 'original-file', video: { ...video, title, thumbnailUrl, durationMs } }
    case 'TOO_LARGE':
    case 'TOO_LONG': {
      // The range that was just refused is dropped, so the page starts from the whole video and a
      // new part is chosen there.
      const { range: _refused, ...whole } = request
      // The limit for full quality is preferred over the general one. Null means that the error
      // named neither.
      const maxDurationMs = details.maxDurationMsForFullQuality ?? details.maxDurationMs ?? null
      return { page: 'range', request: whole, video: { ...video, durationMs }, maxDurationMs }
    }
    // A link request carries no network, so it has no connect page to go to and ends in null, as
    // does a network other than these two.
    case 'SOCIAL_NETWORK_DISCONNECTED': {
      const network = request.source === 'video' ? request.network : null
      return network === 'twitch' || network === 'youtube'
        ? { page: 'connect', network, isRefusal: true }
        : null
    }
    case 'UNSUPPORTED_URL':
      return { page: 'link', isUnsupported: true }
    default:
      return null
  }
}
