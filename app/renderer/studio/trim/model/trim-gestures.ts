/*
 * Turns presses on the handles, the cut's body and the waveform into changes of the session. A
 * gesture first cancels the one before it, then followPointer reports its moves and applies them
 * once per frame until release. Drags of the cut also shift the view near the bar's edges and seek
 * the preview through a throttle.
 */
import { followPointer, type Press } from './follow-pointer.ts'
import { createPrecisionZoom } from './precision-zoom.ts'
import {
  clamp,
  edgePanOf,
  limitedEndOf,
  limitedStartOf,
  scrolledTo,
  timeAt,
} from './trim-geometry.ts'
import { barFractionOf, type TrimSession, type TrimState } from './trim-session.ts'

const DRAG_THRESHOLD_PX = 3
const SEEK_INTERVAL_MS = 10

type PressEvent = Press & Pick<Event, 'preventDefault' | 'stopPropagation'>

/** A seek is slow, so a drag sends only its latest time, and never the same one twice. */
function createThrottledSeek(seekTo: (seconds: number) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest: number | undefined
  return {
    request(seconds: number): void {
      // Frames go on while the pointer rests, so without this the same time would be sought over
      // and over.
      if (seconds === latest) return
      latest = seconds
      // Only the first request starts the timer. Later ones replace latest, which is read when the
      // timer fires.
      timer ??= setTimeout(() => {
        timer = undefined
        seekTo(latest!)
      }, SEEK_INTERVAL_MS)
    },
    cancel(): void {
      clearTimeout(timer)
      // Forgetting the latest time lets the next drag seek to that same time again.
      timer = latest = undefined
    },
  }
}

export function createTrimGestures(session: TrimSession, hasPrecisionZoom: () => boolean) {
  const { state, limits, update } = session
  const seek = createThrottledSeek(session.seekTo)
  const precision = createPrecisionZoom(session)
  const fractionAt = (clientX: number) => barFractionOf(session.bar(), clientX)
  let stopFollowing: (() => void) | undefined

  function cancelGesture(): void {
    stopFollowing?.()
    seek.cancel()
    precision.cancel()
    update({ isDraggingTrim: false, isPrecisionZooming: false })
  }

  function begin(event: PressEvent, isDraggingTrim: boolean): void {
    event.preventDefault()
    cancelGesture()
    // Must follow cancelGesture, which sets isDraggingTrim to false.
    update({ isPlaying: false, isDraggingTrim })
  }

  function dragTo(clientX: number, patch: Partial<TrimState>): void {
    // This runs on each frame, even under a still pointer, so holding a handle near the edge keeps
    // the view moving and the cut with it.
    update({ ...patch, ...edgePanOf(limits(), state(), fractionAt(clientX)) })
    // For the right handle the sum is the cut's end: a start of 10 and a previewTime of 15 seek to
    // 25.
    seek.request(state().trimStart + state().previewTime)
  }

  function seekToPosition(clientX: number): void {
    const { trimStart, trimEnd } = state()
    // A click outside the cut puts the playhead at the nearer end of it.
    const time = clamp(timeAt(state(), clamp(fractionAt(clientX), 0, 1)), trimStart, trimEnd)
    update({ previewTime: time - trimStart, isPlaying: false })
  }

  /** A press that never travels places the playhead. */
  function dragOrClick(press: Press, onDrag: (clientX: number) => void): void {
    let hasTravelled = false
    stopFollowing = followPointer(press, {
      // Once true it stays true, so a drag that returns to where it began is not taken for a
      // click.
      onMove: (clientX) => (hasTravelled ||= Math.abs(clientX - press.clientX) > DRAG_THRESHOLD_PX),
      onFrame: (clientX) => hasTravelled && onDrag(clientX),
      onRelease(clientX) {
        cancelGesture()
        if (!hasTravelled) seekToPosition(clientX)
      },
    })
  }

  function startTrimHandleDrag(side: 'left' | 'right', event: PressEvent): void {
    begin(event, true)
    const handle = side === 'left' ? 'trimStart' : 'trimEnd'
    const hold = hasPrecisionZoom() ? precision.hold(handle, event.clientX) : undefined
    // Runs only after the view has widened again, so isPrecisionZooming lasts until the animation
    // is over.
    const settle = () => update({ isPrecisionZooming: false, previewTime: 0 })
    // A handle stands beside its time: without this, merely touching it would move the cut.
    let hasMoved = false
    stopFollowing = followPointer(event, {
      onMove(clientX) {
        hasMoved ||= clientX !== event.clientX
        hold?.move(clientX)
      },
      onFrame(clientX) {
        if (!hasMoved) return
        const time = timeAt(state(), fractionAt(clientX))
        if (side === 'left') {
          dragTo(clientX, { trimStart: limitedStartOf(limits(), state(), time), previewTime: 0 })
        } else {
          const trimEnd = limitedEndOf(limits(), state(), time)
          dragTo(clientX, { trimEnd, previewTime: trimEnd - state().trimStart })
        }
      },
      onRelease() {
        seek.cancel()
        update({ isDraggingTrim: false })
        if (hold) hold.release(settle)
        else settle()
      },
    })
  }

  function startTrimBodyDrag(event: PressEvent): void {
    begin(event, true)
    // Remembers where within the cut it was grabbed. Pressing at 14 in a cut from 10 to 30 gives
    // 4, so a pointer at 20 moves the start to 16 and the end to 36.
    const grab = timeAt(state(), fractionAt(event.clientX)) - state().trimStart
    const length = state().trimEnd - state().trimStart
    dragOrClick(event, (clientX) => {
      const time = timeAt(state(), fractionAt(clientX))
      // Limiting the start by the length stops the whole cut at the media's end instead of
      // shortening it.
      const trimStart = clamp(time - grab, 0, limits().mediaDuration - length)
      dragTo(clientX, { trimStart, trimEnd: trimStart + length, previewTime: 0 })
    })
  }

  function startWaveformPan(event: PressEvent): void {
    event.stopPropagation()
    // Each frame measures the pan from this view. Starting from the current one would add the
    // whole distance again every time.
    const atPress = state()
    begin(event, atPress.zoomWindowDuration < limits().mediaDuration)
    dragOrClick(event, (clientX) => {
      // Dragging left by a tenth of the bar with 20 seconds in view moves the view 2 seconds
      // later.
      const offset = timeAt(atPress, fractionAt(event.clientX) - fractionAt(clientX))
      update(scrolledTo(limits(), state(), offset))
    })
  }

  return { startTrimHandleDrag, startTrimBodyDrag, startWaveformPan, cancelGesture }
}
