/*
 * Measures media for callers that need a size in pixels or a length in seconds. The size comes
 * from a video's index or from a decoded picture, the length from the fully opened asset. Failures
 * reach the caller as rejected promises.
 */
import { ticksToSeconds } from '@kavrix/editor-document'
import type { MediaReference } from '@kavrix/editor-document'

import { createHttpRangeSource } from '../bytes/index.ts'
import { openVideoIndex } from '../containers/index.ts'
import { isOpenedVideo, mediaLengthTicks } from '../opening/index.ts'
import type { MediaResolution } from '../opening/index.ts'
import { openMediaAsset } from './media-opener.ts'

/** In pixels, of a video or a picture. */
export const readMediaSize = async (
  url: string,
  kind: string,
): Promise<{ width: number; height: number }> => {
  // Any kind other than video is decoded as a picture.
  if (kind === 'video') {
    const source = createHttpRangeSource({ id: url, url })
    const { video } = await openVideoIndex({ assetId: url, key: url, source })
    return { width: video.width, height: video.height }
  }
  const response = await fetch(url)
  if (!response.ok) throw new Error(`Media request failed: ${response.status}`)
  const picture = await createImageBitmap(await response.blob())
  // Read before close, which sets the bitmap's width and height to 0.
  const { width, height } = picture
  picture.close()
  return { width, height }
}

/** How long a video or sound lasts. */
export const readMediaSeconds = async (
  reference: MediaReference,
  resolution: MediaResolution,
): Promise<number> => {
  if (resolution.missing !== undefined) throw new Error(resolution.missing)
  const media = await openMediaAsset(reference, resolution)
  // Videos and sounds pass; any other kind has no length to convert.
  if (!isOpenedVideo(media) && media.kind !== 'audio') {
    throw new Error(`Media ${reference.id} is ${media.kind}, which has no media duration`)
  }
  return ticksToSeconds(mediaLengthTicks(media))
}
