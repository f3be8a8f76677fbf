import { SparklesIcon } from 'lucide-react'
import { useReducedMotion } from 'motion/react'
import { useState } from 'react'

import { cn } from '../../design-system/index.ts'
import type { EditStyleChoice, EditStyleFamily } from '../../foundation/api/index.ts'
import { cdnUrlOf } from '../../foundation/configuration/index.ts'
import { EDIT_STYLE_FAMILY_SAMPLES } from './edit-style-families.ts'

const SAMPLE_VISIBLE_RATIO = 0.5
const FRAME = 'relative block aspect-9/16 shrink-0 overflow-hidden rounded-large'

// Each family's own colours and lettering, for as long as no picture of it has come.
const SWATCHES: Record<EditStyleFamily, string> = {
  minimal: 'from-[#eef0f2] to-[#c9ced6] font-medium text-[#23262d]',
  bold: 'from-[#1a1a1f] to-[#5a1010] font-extrabold text-[#ffe135] uppercase',
  info: 'from-[#2f6bff] to-[#12307d] font-mono font-bold text-white',
  elegant: 'from-[#4a3b2c] to-[#17120d] font-serif text-[#edd08a] italic',
  fun: 'from-[#ff3e86] to-[#ffb13d] font-extrabold text-white *:-rotate-12',
  aesthetic: 'from-[#f7dfd4] to-[#cfdcc3] font-serif text-[#7a5548] lowercase',
}

type PosterProps = { family: EditStyleFamily; className?: string }

export function EditStylePoster({ family, className }: PosterProps) {
  const { posterUrl } = EDIT_STYLE_FAMILY_SAMPLES[family]
  return (
    <span
      aria-hidden
      className={cn(FRAME, '@container bg-linear-to-b', SWATCHES[family], className)}
    >
      <span className="absolute inset-0 grid place-items-center text-[36cqw]">Aa</span>
      {posterUrl && (
        <img
          src={posterUrl}
          alt=""
          loading="lazy"
          className="absolute inset-0 size-full rotate-0! object-cover"
        />
      )}
    </span>
  )
}

function playWhileVisible(video: HTMLVideoElement) {
  const observer = new IntersectionObserver(
    (entries) => {
      if (entries.at(-1)!.intersectionRatio < SAMPLE_VISIBLE_RATIO) return video.pause()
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
