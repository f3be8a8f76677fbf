/*
 * Shows what an edit style looks like: a still poster, with a looping demo video laid over it
 * where motion is welcome. The poster is drawn underneath in either case, so it remains when the
 * video is left out, has not loaded or fails. Playback follows visibility through an observer that
 * lives as long as the video element.
 */
import { SparklesIcon } from 'lucide-react'
import { useReducedMotion } from 'motion/react'
import { useState } from 'react'

import { cn } from '../../design-system/index.ts'
import type { EditStyleChoice, EditStyleFamily } from '../../foundation/api/index.ts'
import { cdnUrlOf } from '../../foundation/configuration/index.ts'
import { EDIT_STYLE_FAMILY_SAMPLES } from './edit-style-families.ts'

const SAMPLE_VISIBLE_RATIO = 0.5
const FRAME = 'relative block aspect-9/16 shrink-0 overflow-hidden rounded-large'

export function EditStylePoster({
  family,
  className,
}: {
  family: EditStyleFamily
  className?: string
}) {
  return (
    <img
      src={EDIT_STYLE_FAMILY_SAMPLES[family].posterUrl}
      alt=""
      loading="lazy"
      draggable={false}
      className={cn(FRAME, 'object-cover', className)}
    />
  )
}

/**
 * Used as a ref callback: React calls the returned function when the element goes away, which ends
 * the observation.
 */
function playWhileVisible(video: HTMLVideoElement) {
  const observer = new IntersectionObserver(
    (entries) => {
      // Several changes can arrive in one call, and only the last entry tells the present state. A
      // ratio of exactly 0.5 still plays.
      if (entries.at(-1)!.intersectionRatio < SAMPLE_VISIBLE_RATIO) return video.pause()
      // A pause that comes before playback has begun also rejects this promise, so errors other
      // than a refused autoplay pass silently.
      video.play().catch((error: DOMException) => {
        if (error.name === 'NotAllowedError') console.warn('The demo video waits for a tap to play')
      })
    },
    { threshold: SAMPLE_VISIBLE_RATIO },
  )
  observer.observe(video)
  return () => observer.disconnect()
}

export function EditStyleSample({
  family,
  className,
}: {
  family: EditStyleChoice
  className?: string
}) {
  const isStill = useReducedMotion()
  const [hasFailed, setFailed] = useState(false)
  if (family === 'auto') {
    return (
      <span
        aria-hidden
        className={cn(FRAME, 'grid place-items-center bg-main-container text-main', className)}
      >
        <SparklesIcon className="size-6" />
      </span>
    )
  }
  return (
    <span aria-hidden className={cn(FRAME, className)}>
      <EditStylePoster family={family} className="w-full" />
      {!isStill && !hasFailed && (
        <video
          ref={playWhileVisible}
          src={cdnUrlOf(EDIT_STYLE_FAMILY_SAMPLES[family].videoPath)}
          loop
          muted
          playsInline
          preload="none"
          className="absolute inset-0 size-full object-cover"
          onError={() => setFailed(true)}
        />
      )}
    </span>
  )
}
