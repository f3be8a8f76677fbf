/*
 * Draws the time labels of the zoomed window. `rulerTicksOf` gives their places in percent, so the
 * row needs no measured width and follows a resize through CSS alone.
 */
import { formatTrimTimecode } from '../model/index.ts'
import { rulerTicksOf } from './ruler-ticks.ts'

type TrimRulerProps = { zoomOffset: number; zoomWindowDuration: number }

export function TrimRuler({ zoomOffset, zoomWindowDuration }: TrimRulerProps) {
  return (
    <div aria-hidden className="relative h-8 border-b border-outline select-none">
      {rulerTicksOf(zoomOffset, zoomWindowDuration).map(({ time, pct }) => (
        <span
          key={time}
          style={{ left: `${pct}%` }}
          className="absolute bottom-0 h-5.5 border-l border-outline pl-1.5 text-small text-on-surface-muted tabular-nums"
        >
          {formatTrimTimecode(time)}
        </span>
      ))}
    </div>
  )
}
