/*
 * Runs the zoom that a resting press on a handle sets off. After hold, a timer waits for the
 * pointer to keep still, then the view closes in on the handle's time; release widens it to what
 * it was at the press. The frame and timer are shared, so a new animation replaces the running
 * one, and cancel drops both without calling onSettled.
 */
import { clamp, fractionOf, zoomOf } from './trim-geometry.ts'
import { barFractionOf, type TrimSession } from './trim-session.ts'

const HOLD_MS = 300
const HOLD_SLACK_PX = 8
const WINDOW_SHARE = 0.4
const LEAST_GAIN = 0.05
const ZOOM_MS = 320

/** Holding a handle still zooms in on it, so that a finger can place it exactly. */
export function createPrecisionZoom(session: TrimSession) {
  let frame = 0
  let holdTimer: ReturnType<typeof setTimeout> | undefined

  function animateTo(target: number, time: number, fraction: number, onDone?: () => void): void {
    cancelAnimationFrame(frame)
    const from = session.state().zoomWindowDuration
    const startedAt = performance.now()
    frame = requestAnimationFrame(function step() {
      const progress = Math.min(1, (performance.now() - startedAt) / ZOOM_MS)
      // Fast at first, then slowing: from 20 to 8 seconds, half the time already reaches 9.5.
      const window = target + (from - target) * (1 - progress) ** 3
      session.update(zoomOf(session.limits(), window, time, fraction))
      if (progress < 1) frame = requestAnimationFrame(step)
      else onDone?.()
    })
  }

  function hold(handle: 'trimStart' | 'trimEnd', pressX: number) {
    const wide = session.state().zoomWindowDuration
    const close = Math.max(session.limits().minZoomWindow, wide * WINDOW_SHARE)
    // Too little would be gained near the smallest window, so the caller gets no hold and must
    // settle by itself.
    if (close >= wide - LEAST_GAIN) return undefined
    let [restX, pointerX, isZoomed] = [pressX, pressX, false]

    function restart(): void {
      clearTimeout(holdTimer)
      restX = pointerX
      holdTimer = setTimeout(() => {
        isZoomed = true
        session.update({ isPrecisionZooming: true })
        // The handle's time is placed beneath the finger, so the handle does not slide away as the
        // view narrows.
        animateTo(close, session.state()[handle], barFractionOf(session.bar(), pointerX))
      }, HOLD_MS)
    }

    restart()
    return {
      move(clientX: number): void {
        pointerX = clientX
        // Distance is measured from the last resting place, so small trembling does not put off
        // the zoom.
        if (!isZoomed && Math.abs(clientX - restX) > HOLD_SLACK_PX) restart()
      },
      release(onSettled: () => void): void {
        clearTimeout(holdTimer)
        if (!isZoomed) return onSettled()
        const time = session.state()[handle]
        animateTo(wide, time, clamp(fractionOf(session.state(), time), 0, 1), onSettled)
      },
    }
  }

  function cancel(): void {
    cancelAnimationFrame(frame)
    clearTimeout(holdTimer)
  }

  return { hold, cancel }
}
