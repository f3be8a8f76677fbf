/*
 * Shows a still of an opened video or gif that need not be on the timeline. The asset is wrapped
 * in a clip of its own, made for a composition without layers, and the timeline's thumbnail
 * component draws a moment of that clip.
 */
import { createMediaClip, frameDurationTicks, type MediaAsset } from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'
import { useMemo } from 'react'

import { describeMediaAsset } from '../../media-resolution/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { ClipThumbnail } from '../../timeline/thumbnails/index.ts'
import type { TileSize } from './justified-rows-layout.ts'

/** Far enough in to be past a title or a fade from black. */
const STILL_SHARE = 0.4

type VideoThumbnailFrameProps = TileSize & {
  editor: NativeEditorSession
  asset: OpenedMedia
  fps: number
}

export function VideoThumbnailFrame({ asset, fps, ...rest }: VideoThumbnailFrameProps) {
  const id = `media:${asset.assetId}`
  // Memoised, so that the clip stays the same object until the asset or the frame rate changes.
  const clip = useMemo(() => {
    const display = { width: 1, height: 1, backgroundColor: '#000000' }
    const media = atLeastAFrame(describeMediaAsset(asset), fps)
    const clip = createMediaClip({ display, timeline: { fps, layers: [] } }, media, id, 0)
    // Other kinds have no moment to pick, so they are refused loudly.
    if (clip.kind === 'video' || clip.kind === 'gif') return clip
    throw new Error(`A ${clip.kind} asset has no moving picture`)
  }, [asset, fps, id])
  // Ticks are kept whole: a clip of 1001 ticks is shown at 400.
  const ticks = Math.floor(clip.durationTicks * STILL_SHARE)
  return (
    <ClipThumbnail {...rest} id={id} clip={clip} asset={asset} fps={fps} ticks={ticks} place={0} />
  )
}

/** What is too short for the timeline still has a picture to show. */
function atLeastAFrame(media: MediaAsset, fps: number): MediaAsset {
  if (!('durationTicks' in media)) return media
  // Only lifts a shorter length to one frame; longer media keep theirs.
  return { ...media, durationTicks: Math.max(media.durationTicks, frameDurationTicks(fps)) }
}
