import { type FramedClip, frameDurationTicks, type Tick } from '@kavrix/editor-document'
import { isOpenedVideo, type OpenedMedia } from '@kavrix/engine'
import { type CSSProperties, useMemo, useState } from 'react'

import { cn } from '../../../design-system/index.ts'
import { PreviewViewCanvas, singleClipProject } from '../../canvas/views/index.ts'
import type { NativeEditorSession } from '../../session/index.ts'
import { clamp, nearestFrameTicks } from '../time/index.ts'

export function mediaAspectRatio(media: OpenedMedia): number {
  const size = isOpenedVideo(media) ? media.video : media
  return 'width' in size && size.width > 0 && size.height > 0 ? size.width / size.height : 16 / 9
}

/** The frame of a clip that is nearest to a time counted from its start. */
export function thumbnailTicksOf(clip: FramedClip, seconds: number, fps: number): Tick {
  const lastFrame = Math.max(0, clip.durationTicks - frameDurationTicks(fps))
  return clamp(nearestFrameTicks(seconds, fps), 0, lastFrame)
}

export type ClipThumbnailProps = {
  editor: NativeEditorSession | undefined
  /** Names the view; no two thumbnails on the page may share one. */
  id: string
  clip: FramedClip
  asset: OpenedMedia
  fps: number
  /** Counted from the clip's start. */
  ticks: Tick
  /** Stills with a smaller place are decoded first. */
  place: number
  width: number
  height: number
  className?: string
  style?: CSSProperties
}

export function ClipThumbnail({
  clip,
  asset,
  fps,
  ticks,
  place,
  className,
  ...view
}: ClipThumbnailProps) {
  const { width, height } = view
  const snapshot = useMemo(
    () => singleClipProject(clip, asset, fps, { width, height }),
    [clip, asset, fps, width, height],
  )
  // A new place would register the view again, and with it every thumbnail on every scroll.
  const [asked, setAsked] = useState({ ticks, place })
  if (asked.ticks !== ticks) setAsked({ ticks, place })
  return (
    <PreviewViewCanvas
      {...view}
      snapshot={snapshot}
      stillTicks={asked.ticks}
      place={asked.place}
      className={cn('[&.still-pending]:blur-[2px]', className)}
    />
  )
}
