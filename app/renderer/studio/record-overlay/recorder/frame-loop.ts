import { createTickWorker, type HiddenVideoPair } from '../../../features/capture/index.ts'
import { logBestEffortFailure } from './source-controls.ts'

const RECORD_FRAME_RATE = 30

/** Two sources at sixty frames a second would draw four frames for each one recorded. */
const SHORTEST_FRAME_MS = 24
const STALE_TICKS_BEFORE_NUDGE = 5

/** Draws whenever a source has a new frame, also while the window is hidden. */
export function runFrameLoop(
  context: CanvasRenderingContext2D,
  { screen, webcam }: HiddenVideoPair,
  { draw, isRecording }: { draw: () => void; isRecording: () => boolean },
  closed: AbortSignal,
): void {
  let drawn = { screen: -1, webcam: -1 }
  let staleTicks = 0
  let restsUntil = 0
  let paintedAt = 0

  function drawIfMoved(): void {
    const began = performance.now()
    if (began < restsUntil) return
    const now = { screen: screen.currentTime, webcam: webcam.currentTime }
    if (now.screen !== drawn.screen) staleTicks = 0
    if (now.screen === drawn.screen && now.webcam === drawn.webcam) return
    draw()
    drawn = now
    // Ticks queue up behind a slow frame; without a rest, no press on Pause would get through.
    paintedAt = performance.now()
    restsUntil = Math.max(began + SHORTEST_FRAME_MS, paintedAt + (paintedAt - began) / 2)
  }

  /** A canvas that nothing paints on gives its stream no frames. */
  function keepAlive(): void {
    const now = performance.now()
    if (!isRecording() || now < paintedAt + SHORTEST_FRAME_MS) return
    paintedAt = now
    context.fillStyle = 'rgba(0,0,0,0.001)'
    context.fillRect(0, 0, 1, 1)
  }

  function tick(): void {
    if (screen.srcObject) staleTicks++
    drawIfMoved()
    keepAlive()
    if (staleTicks <= STALE_TICKS_BEFORE_NUDGE) return
    // An element whose picture rests may stop taking frames until something about it changes.
    staleTicks = 0
    screen.style.transform = 'scale(1.0001)'
    requestAnimationFrame(() => screen.style.removeProperty('transform'))
  }

  function repeat(request: (again: () => void) => void, step: () => void): void {
    request(() => {
      if (closed.aborted) return
      step()
      repeat(request, step)
    })
  }

  repeat((again) => requestAnimationFrame(again), tick)
  for (const video of [screen, webcam]) {
    repeat((again) => video.requestVideoFrameCallback(again), drawIfMoved)
  }
  try {
    const worker = createTickWorker()
    worker.onmessage = tick
    worker.postMessage({ fps: RECORD_FRAME_RATE })
    closed.addEventListener('abort', () => worker.terminate())
  } catch (error) {
    logBestEffortFailure(error)
  }
}
