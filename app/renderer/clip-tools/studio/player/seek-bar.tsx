import { type KeyboardEvent, type PointerEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { formatClock } from '../../../design-system/index.ts'
import type { Playback } from './playback.ts'

const STEP_SECS = 5
const LONG_STEP_SECS = 50
const DIRECTIONS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

const clamp = (fraction: number) => Math.min(1, Math.max(0, fraction))
const percentOf = (fraction: number) => `${fraction * 100}%`

function fractionOf({ currentTarget, clientX }: PointerEvent): number {
  const { left, width } = currentTarget.getBoundingClientRect()
  return clamp((clientX - left) / width)
}

function useScrubbing(seek: Playback['seek']) {
  const [hover, setHover] = useState<number | null>(null)
  const [isDragging, setDragging] = useState(false)
  function stop({ pointerType }: PointerEvent): void {
    setDragging(false)
    if (pointerType !== 'mouse') setHover(null)
  }
  const handlers = {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0) return
      event.currentTarget.setPointerCapture(event.pointerId)
      setDragging(true)
      setHover(fractionOf(event))
      seek(fractionOf(event))
    },
    onPointerMove(event: PointerEvent) {
      setHover(fractionOf(event))
      if (isDragging) seek(fractionOf(event))
    },
    onPointerUp: stop,
    onPointerCancel: stop,
    onPointerLeave: () => !isDragging && setHover(null),
  }
  return { hover, isDragging, handlers }
}

export function SeekBar({ playback: { currentTime, duration, seek } }: { playback: Playback }) {
  const { t } = useTranslation('collection_v2')
  const { hover, isDragging, handlers } = useScrubbing(seek)
  const progress = duration > 0 ? clamp(currentTime / duration) : 0
  const shown = percentOf(isDragging && hover !== null ? hover : progress)

  function step(event: KeyboardEvent): void {
    const direction = DIRECTIONS[event.key]
    if (!direction || duration <= 0) return
    event.preventDefault()
    seek(clamp(progress + (direction * (event.shiftKey ? LONG_STEP_SECS : STEP_SECS)) / duration))
  }

  return (
    <div
      role="slider"
      tabIndex={0}
      aria-label={t('player.seek')}
      aria-valuemin={0}
      aria-valuemax={Math.round(duration)}
      aria-valuenow={Math.round(currentTime)}
      aria-valuetext={`${formatClock(currentTime)} / ${formatClock(duration)}`}
      data-active={hover !== null || undefined}
      onKeyDown={step}
      {...handlers}
      className="group relative mx-1.5 flex h-9 min-w-12 flex-1 cursor-pointer touch-none items-center outline-none"
    >
      <div className="relative h-1 w-full overflow-hidden rounded-full bg-wash/12 transition-[height] group-focus-visible:h-1.5 group-data-active:h-1.5">
        {hover !== null && !isDragging && (
          <div className="absolute h-full bg-wash/15" style={{ width: percentOf(hover) }} />
        )}
        <div className="absolute h-full bg-main" style={{ width: shown }} />
      </div>
      <div
        className="absolute size-3 -translate-x-1/2 rounded-full bg-main opacity-0 outline-offset-2 outline-focus transition-opacity group-focus-visible:opacity-100 group-focus-visible:outline-2 group-data-active:opacity-100"
        style={{ left: shown }}
      />
      {hover !== null && duration > 0 && (
        <span
          className="pointer-events-none absolute bottom-full -translate-x-1/2 rounded-medium bg-on-surface px-1.5 py-0.5 text-caption text-surface tabular-nums"
          style={{ left: percentOf(hover) }}
        >
          {formatClock(hover * duration)}
        </span>
      )}
    </div>
  )
}
