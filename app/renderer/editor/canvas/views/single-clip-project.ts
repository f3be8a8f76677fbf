/*
 * Builds a composition with one layer and one clip, so that a single source can be drawn through
 * the same snapshot type as a whole project. The media's own size gives the scale that covers the
 * target, the clip is copied without its edits, and the media map gets its one entry under the
 * clip's asset id, where the copy refers to it.
 */
import type { FramedClip, Tick, Transform } from '@kavrix/editor-document'
import { isOpenedVideo, type OpenedMedia } from '@kavrix/engine'
import type { CompositionSnapshot } from '@kavrix/engine/planning'

export type PictureSize = { width: number; height: number }

export function pictureSizeOf(media: OpenedMedia): PictureSize {
  if (isOpenedVideo(media)) return { width: media.video.width, height: media.video.height }
  if (media.kind === 'audio' || media.kind === 'lottie') {
    throw new Error(`A ${media.kind} asset has no picture`)
  }
  return { width: media.width, height: media.height }
}

export function clipAssetId(clip: FramedClip): string {
  if (clip.kind === 'video') return clip.video.assetId
  return clip.kind === 'gif' ? clip.gif.assetId : clip.image.assetId
}

/** A composition that shows nothing but a clip's whole picture, covering the given size. */
export function singleClipProject(
  clip: FramedClip,
  media: OpenedMedia,
  fps: number,
  size: PictureSize,
  startTicks: Tick = 0,
): CompositionSnapshot {
  const picture = pictureSizeOf(media)
  // Rounds to whole pixels and keeps at least 1, so a size of 0.3 still gives a display that has
  // an area.
  const width = Math.max(1, Math.round(size.width))
  const height = Math.max(1, Math.round(size.height))
  // The larger ratio fills both sides and lets the other one overflow evenly around the centre:
  // 1920×1080 into 100×100 takes 100/1080 and becomes about 178×100.
  const cover = Math.max(width / picture.width, height / picture.height)
  const transform = {
    x: width / 2,
    y: height / 2,
    width: picture.width * cover,
    height: picture.height * cover,
  }
  return {
    project: {
      display: { width, height, backgroundColor: '#000000' },
      timeline: {
        fps,
        layers: [{ id: 'source', clips: [bareCopyOf(clip, startTicks, transform)] }],
      },
    },
    media: new Map([[clipAssetId(clip), media]]),
  }
}

/**
 * Fields are named one by one, so whatever else the clip carries, such as captions, stays behind.
 */
function bareCopyOf(clip: FramedClip, startTicks: Tick, transform: Transform): FramedClip {
  const { id, durationTicks, contentInTicks } = clip
  const placed = { id, startTicks, durationTicks, contentInTicks, transform }
  if (clip.kind === 'image') return { ...placed, kind: 'image', image: clip.image }
  const moving = {
    ...placed,
    wrap: clip.wrap,
    ...(clip.speed !== undefined && { speed: clip.speed }),
  }
  return clip.kind === 'video'
    ? { ...moving, kind: 'video', video: clip.video }
    : { ...moving, kind: 'gif', gif: clip.gif }
}
