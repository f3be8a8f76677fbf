/*
 * Displays a live elapsed time, as text and as a bar that fills towards a limit.
 */
import { useSyncExternalStore } from 'react'

import { cn, formatMinutes } from '../../../design-system/index.ts'
import { type Live, useLive } from '../../../foundation/live-value/index.ts'

const NEARLY_OVER_MS = 2000

export const formatElapsed = (ms: number): string => formatMinutes(ms / 1000)

export function ElapsedTime({ elapsedMs }: { elapsedMs: Live<number> }) {
  // The snapshot is the formatted text, so ticks that leave the text unchanged cause no re-render.
  return useSyncExternalStore(elapsedMs.subscribe, () => formatElapsed(elapsedMs.get()))
}

export function LimitBar({ elapsedMs, limitMs }: { elapsedMs: Live<number>; limitMs: number }) {
  // With a limit of 60000, the colour changes from 58000 on. The width is capped at 100% should
  // the time run past the limit.
  const usedMs = useLive(elapsedMs)
  return (
    <div aria-hidden className="mx-3 h-1.5 self-stretch overflow-hidden rounded-full bg-white/25">
      <div
        className={cn(
          'h-full rounded-full transition-[width] duration-100 ease-linear motion-reduce:transition-none',
          limitMs - usedMs <= NEARLY_OVER_MS ? 'bg-alert' : 'bg-white',
        )}
        style={{ width: `${Math.min(100, (usedMs / limitMs) * 100)}%` }}
      />
    </div>
  )
}
