import { ChevronsLeftRightIcon } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'

import { Icon } from '../icon.tsx'
import { cn } from '../variants.ts'
import { keepInStep } from './videos-in-step.ts'

const CHECK_PERIOD_MS = 250

export type BeforeAfterSliderProps = {
  beforeSrc: string
  afterSrc: string
  /** How far the after video runs ahead. */
  afterOffsetMs?: number
  beforeLabel: string
  afterLabel: string
  sliderLabel: string
  /** In percent of the width. */
  startPosition?: number
  isCompact?: boolean
  isAfterMuted?: boolean
}

/** The same clip before and after editing, on both sides of a divider that can be moved. */
export function BeforeAfterSlider({
  beforeSrc,
  afterSrc,
  afterOffsetMs = 0,
  beforeLabel,
  afterLabel,
  sliderLabel,
  startPosition = 50,
  isCompact = false,
  isAfterMuted = true,
}: BeforeAfterSliderProps) {
  const before = useRef<HTMLVideoElement>(null)
  const after = useRef<HTMLVideoElement>(null)
  const [position, setPosition] = useState(startPosition)

  useEffect(() => {
    const timer = setInterval(() => {
      if (before.current && after.current) {
        keepInStep(before.current, after.current, afterOffsetMs / 1000)
      }
    }, CHECK_PERIOD_MS)
    return () => clearInterval(timer)
  }, [afterOffsetMs])

  const video = {
    autoPlay: true,
    loop: true,
    playsInline: true,
    preload: 'auto',
    className: 'absolute inset-0 size-full object-cover',
  }
  const label = cn(
    'pointer-events-none absolute z-10 rounded-full',
    isCompact ? 'top-1.5 px-1.5 text-small leading-4' : 'top-2 px-2 py-0.5 text-caption-highlight',
  )
  return (
    <div className="relative aspect-9/16 w-full overflow-hidden rounded-panel border border-outline bg-neutral-container select-none focus-within:has-focus-visible:outline-3 focus-within:has-focus-visible:outline-focus">
      <video ref={before} src={beforeSrc} muted {...video} />
      <video
        ref={after}
        src={afterSrc}
        muted={isAfterMuted}
        style={{ clipPath: `inset(0 0 0 ${position}%)` }}
        {...video}
      />
      <div
        className="pointer-events-none absolute inset-y-0 w-0.5 -translate-x-1/2 bg-surface"
        style={{ left: `${position}%` }}
      >
        <span className="absolute top-1/2 left-1/2 grid size-9 -translate-1/2 place-items-center rounded-full bg-surface text-on-surface shadow-large">
          <Icon size="md">
            <ChevronsLeftRightIcon />
          </Icon>
        </span>
      </div>
      <span
        className={cn(label, isCompact ? 'left-1.5' : 'left-2', 'bg-on-surface/70 text-surface')}
      >
        {beforeLabel}
      </span>
      <span className={cn(label, isCompact ? 'right-1.5' : 'right-2', 'bg-main text-on-main')}>
        {afterLabel}
      </span>
      <input
        type="range"
        min={0}
        max={100}
        step={1}
        value={position}
        aria-label={sliderLabel}
        onChange={(event) => setPosition(event.target.valueAsNumber)}
        className="absolute inset-0 z-20 size-full cursor-ew-resize opacity-0"
      />
    </div>
  )
}
