/*
 * Draws the trim bar: ruler, waveform, the chosen range with its two handles, the playhead and a
 * scroll bar for the zoomed view. Positions are percentages of the visible part, so they may lie
 * below 0 or above 100 when zoomed in. Presses and gestures go to the editor, which returns new
 * positions through its props.
 */
import type { PointerEvent, ReactNode } from 'react'

import { cn } from '../../../design-system/index.ts'
import { followPointer, type TrimEditor } from '../model/index.ts'
import { TrimRuler } from '../waveform/index.ts'
import { useBarPinch, useBarWheel } from './use-bar-zooming.ts'

type TrimBarProps = {
  editor: TrimEditor
  bar: HTMLElement | null
  barRef: (bar: HTMLElement | null) => void
  isCompact: boolean
  waveform: ReactNode
}

/**
 * Dims what is cut away, without catching the pointer.
 */
const VEIL = 'pointer-events-none absolute inset-y-0 bg-surface-variant-2/50'

/**
 * Later layers lie on top: a press on a handle resizes, one on the range moves it, and one
 * elsewhere pans the waveform. With a range from 25 to 75, the veils cover the first and last
 * quarter, and the range box reaches 12px further on each side to run beneath the handles.
 */
export function TrimBar({ editor, bar, barRef, isCompact, waveform }: TrimBarProps) {
  const { trimStartPct, trimEndPct, playheadPct } = editor
  const pinch = useBarPinch(editor)
  useBarWheel(bar, editor)
  // A stopped preview at 0 has no playhead; it also disappears when it lies outside the visible
  // part.
  const hasPlayhead = editor.isPlaying || editor.previewTime > 0
  return (
    <div className="shrink-0">
      <div className="overflow-clip rounded-extra-large border border-outline">
        {!isCompact && <TrimRuler {...editor} />}
        <div
          ref={barRef}
          data-trim-bar
          className={cn('relative touch-none select-none', isCompact ? 'h-16' : 'h-[113px]')}
          onContextMenu={(event) => event.preventDefault()}
          {...pinch}
        >
          <div className="pointer-events-none absolute inset-x-0 inset-y-2.5">{waveform}</div>
          <div className={cn(VEIL, 'left-0')} style={{ right: `${100 - trimStartPct}%` }} />
          <div className={cn(VEIL, 'right-0')} style={{ left: `${trimEndPct}%` }} />
          <div className="absolute inset-0" onPointerDown={editor.startWaveformPan} />
          {trimEndPct > 0 && trimStartPct < 100 && (
            <div
              className="absolute inset-y-0 cursor-grab rounded-field border-y-2 border-main-solid bg-main-solid/8 active:cursor-grabbing"
              style={{
                left: `max(0px, ${trimStartPct}% - 12px)`,
                right: `max(0px, ${100 - trimEndPct}% - 12px)`,
              }}
              onPointerDown={editor.startTrimBodyDrag}
            />
          )}
          <TrimHandle side="left" pct={trimStartPct} editor={editor} />
          <TrimHandle side="right" pct={trimEndPct} editor={editor} />
          {hasPlayhead && playheadPct >= 0 && playheadPct <= 100 && (
            <div
              className="pointer-events-none absolute inset-y-0 -ml-px w-0.5 bg-on-surface"
              style={{ left: `${playheadPct}%` }}
            />
          )}
        </div>
      </div>
      <TrimScrollBar editor={editor} />
    </div>
  )
}

type TrimHandleProps = { side: 'left' | 'right'; pct: number; editor: TrimEditor }

function TrimHandle({ side, pct, editor }: TrimHandleProps) {
  // A handle slightly past its own edge is held at that edge: a left one at -3 sits at 0px and a
  // right one at 103 ends flush with the bar. From 5 percent outside it is dropped.
  if (pct <= -5 || pct >= 105) return null
  const isLeft = side === 'left'
  return (
    <div
      data-trim-handle={side}
      className={cn(
        'absolute inset-y-0 grid w-3 cursor-ew-resize place-items-center bg-main-solid before:absolute before:-inset-x-1.5 before:inset-y-0',
        isLeft ? 'rounded-l-field' : 'rounded-r-field',
      )}
      style={{ left: isLeft ? `max(0px, ${pct}% - 12px)` : `min(${pct}%, 100% - 12px)` }}
      onPointerDown={(event) => editor.startTrimHandleDrag(side, event)}
    >
      <span className="h-6 w-0.5 rounded-full bg-white" />
    </div>
  )
}

function TrimScrollBar({ editor }: { editor: TrimEditor }) {
  function drag(press: PointerEvent<HTMLElement>): void {
    press.preventDefault()
    // The track stands for the whole media, so its width is measured, not the thumb's. For 8
    // seconds on 400px, a pixel is 0.02 seconds and a drag of 50px moves the view by 1 second.
    const secondsPerPixel = editor.mediaDuration / press.currentTarget.parentElement!.clientWidth
    // The offset is the one from the render in which the press came, and the distance is counted
    // from the press, so frames do not add up.
    followPointer(press, {
      onFrame: (clientX) =>
        editor.handleSetZoomOffset(editor.zoomOffset + (clientX - press.clientX) * secondsPerPixel),
    })
  }
  // The track stays when nothing is zoomed, which keeps the height steady. The thumb is at least
  // 16px wide, and the limit on its left side keeps that minimum inside the track at the very end.
  return (
    <div className="relative mt-2 h-[5px] rounded-full bg-wash/8">
      {editor.isZoomedIn && (
        <div
          className="absolute inset-y-0 min-w-4 cursor-grab touch-none rounded-full bg-main before:absolute before:inset-x-0 before:-inset-y-2"
          style={{
            left: `min(${editor.zoomVisibleStart * 100}%, 100% - 16px)`,
            width: `${editor.scrollThumbWidthPct}%`,
          }}
          onPointerDown={drag}
        />
      )}
    </div>
  )
}
