import {
  type MediaAsset,
  type MediaDurationLookup,
  type MediaReference,
  type Tick,
  ticksToSeconds,
} from '@kavrix/editor-document'
import { isOpenedVideo, mediaSpanTicks, type OpenedMedia } from '@kavrix/engine'
import { openMediaAsset } from '@kavrix/engine/session'

import type { MediaResolver } from './media-url-resolver.ts'

const durationOf = (media: OpenedMedia): Tick =>
  isOpenedVideo(media) ? mediaSpanTicks(media) : media.durationTicks

export function describeMediaAsset(media: OpenedMedia): MediaAsset {
  const { assetId } = media
  const durationTicks = durationOf(media)
  if (isOpenedVideo(media)) {
    const { width, height } = media.video
    return { kind: 'video', assetId, durationTicks, hasAudio: Boolean(media.audio), width, height }
  }
  if (media.kind === 'audio') return { kind: 'audio', assetId, durationTicks }
  const { kind, width, height } = media
  if (kind === 'lottie') return { kind, assetId, durationTicks, width, height }
  return { kind, assetId, width, height }
}

export function mediaDurationLookup(media: ReadonlyMap<string, OpenedMedia>): MediaDurationLookup {
  return (assetId) => {
    const opened = media.get(assetId)
    if (!opened) throw new Error(`Media ${assetId} is not open`)
    return durationOf(opened)
  }
}

/** Gives a function that answers the length of a video or sound in seconds. */
export function probeMediaDuration(resolver: MediaResolver) {
  return async (reference: MediaReference): Promise<number> => {
    const resolution = (await resolver([reference]))(reference)
    if (resolution.missing !== undefined) throw new Error(resolution.missing)
    const media = await openMediaAsset(reference, resolution)
    if (!isOpenedVideo(media) && media.kind !== 'audio') {
      throw new Error(`Media ${reference.id} is ${media.kind}, which has no media duration`)
    }
    return ticksToSeconds(durationOf(media))
  }
}
