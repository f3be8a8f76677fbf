/*
 * Derives document facts from media the engine has opened: kind, size, sound and length. Lengths
 * of open media come in ticks by a lookup on the given map, while the probe resolves a single
 * reference and reads its length in seconds without that map.
 */
import type { MediaAsset, MediaDurationLookup, MediaReference } from '@kavrix/editor-document'
import { isOpenedVideo, mediaLengthTicks, type OpenedMedia } from '@kavrix/engine'
import { readMediaSeconds } from '@kavrix/engine/session'

import type { MediaResolver } from './media-url-resolver.ts'

export function describeMediaAsset(media: OpenedMedia): MediaAsset {
  const { assetId } = media
  const durationTicks = mediaLengthTicks(media)
  // Videos are told apart first because their size sits on the video track, not on the medium
  // itself.
  if (isOpenedVideo(media)) {
    const { width, height } = media.video
    return { kind: 'video', assetId, durationTicks, hasAudio: Boolean(media.audio), width, height }
  }
  if (media.kind === 'audio') return { kind: 'audio', assetId, durationTicks }
  const { kind, width, height } = media
  if (kind === 'lottie') return { kind, assetId, durationTicks, width, height }
  // The remaining kinds carry a size but no duration.
  return { kind, assetId, width, height }
}

export function mediaDurationLookup(media: ReadonlyMap<string, OpenedMedia>): MediaDurationLookup {
  return (assetId) => {
    const opened = media.get(assetId)
    // Throws so that a medium not yet open cannot pass for one of zero length.
    if (!opened) throw new Error(`Media ${assetId} is not open`)
    return mediaLengthTicks(opened)
  }
}

/** Gives a function that answers the length of a video or sound in seconds. */
export function probeMediaDuration(resolver: MediaResolver) {
  // The reference is resolved anew on each call, so no earlier signed URL is held on to here.
  return async (reference: MediaReference): Promise<number> =>
    readMediaSeconds(reference, (await resolver([reference]))(reference))
}
