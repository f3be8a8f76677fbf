import {
  type GifClip,
  type ImageClip,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'
import { useLayoutEffect, useRef } from 'react'

import { MOUNT_OVERSCAN, timelineVisibleRange, useTimeline, useViewport } from '../state/index.ts'
import { ClipThumbnail, mediaAspectRatio, thumbnailTicksOf } from './clip-thumbnail.tsx'
import { filmstripFrameTime, filmstripSlots, snapStepForZoom } from './slots.ts'

type FilmstripProps<Clip> = {
  clip: Clip
  asset: OpenedMedia
  /** Where the clip is drawn, which during a drag is not where it starts. */
  leftSeconds: number
  height: number
}

export function VideoClipFilmstrip(props: FilmstripProps<VideoClip | GifClip>) {
  const { clip, asset, leftSeconds, height } = props
  const { host, pixelsPerSecond } = useTimeline()
  const viewport = useViewport()
  const { fps } = host.project.timeline
  const { speed = 1 } = clip
  const duration = ticksToSeconds(clip.durationTicks)
  const start = ticksToSeconds(clip.contentInTicks)
  const span = duration * speed
  const slotWidth = height * mediaAspectRatio(asset)
  const range = timelineVisibleRange(viewport, leftSeconds, pixelsPerSecond, MOUNT_OVERSCAN)
  const { slots, slotCount } = filmstripSlots(
    duration * pixelsPerSecond,
    slotWidth,
    start,
    span,
    range,
  )
  const step = snapStepForZoom((slotWidth / pixelsPerSecond) * speed)
  const middle = viewport.scrollLeft + viewport.width / 2 - leftSeconds * pixelsPerSecond
  return slots.map((slot) => {
    const frameTime = filmstripFrameTime(slot, slotCount, start, span, step)
    return (
      <ClipThumbnail
        key={slot.index}
        id={`filmstrip:${clip.id}:${slot.index}`}
        editor={host.editor}
        {...{ clip, asset, fps, height }}
        ticks={thumbnailTicksOf(clip, (frameTime - start) / speed, fps)}
        place={Math.abs(slot.left + slot.width / 2 - middle)}
        width={slot.width}
        className="absolute top-0 max-w-none"
        style={{ left: slot.left }}
      />
    )
  })
}

const WIDEST_PICTURE_ASPECT = 8

function PictureSlot(props: { image: ImageBitmap; left: number; width: number; height: number }) {
  const { image, left, width, height } = props
  const canvasRef = useRef<HTMLCanvasElement>(null)
  useLayoutEffect(() => {
    const canvas = canvasRef.current!
    canvas.width = width * devicePixelRatio
    canvas.height = height * devicePixelRatio
    const context = canvas.getContext('2d')
    // A picture that was closed has no size.
    if (!context || image.width === 0) return
    const coverWidth = Math.max(canvas.width, (canvas.height * image.width) / image.height)
    context.imageSmoothingQuality = 'medium'
    context.drawImage(image, (canvas.width - coverWidth) / 2, 0, coverWidth, canvas.height)
  }, [image, width, height])
  return <canvas ref={canvasRef} className="absolute top-0" style={{ left, width, height }} />
}

export function ImageClipFilmstrip({
  clip,
  asset,
  leftSeconds,
  height,
}: FilmstripProps<ImageClip>) {
  const { pixelsPerSecond } = useTimeline()
  const range = timelineVisibleRange(useViewport(), leftSeconds, pixelsPerSecond, MOUNT_OVERSCAN)
  const image = 'frames' in asset ? asset.frames[0]?.image : undefined
  if (!image) return null
  const duration = ticksToSeconds(clip.durationTicks)
  const slotWidth = height * Math.min(WIDEST_PICTURE_ASPECT, mediaAspectRatio(asset))
  const { slots } = filmstripSlots(duration * pixelsPerSecond, slotWidth, 0, duration, range)
  return slots.map(({ index, left, width }) =>
    image instanceof ImageBitmap ? (
      <PictureSlot key={index} {...{ image, left, width, height }} />
    ) : (
      <img
        key={index}
        src={image.src}
        alt=""
        decoding="async"
        draggable={false}
        className="absolute top-0 max-w-none object-cover"
        style={{ left, width, height }}
      />
    ),
  )
}
