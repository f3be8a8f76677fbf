/** This window may be in the shared picture, and its preview there, and the preview in that one. */
const VISIBLE_REFLECTIONS = 3

const within = (milliseconds: number, event: Promise<unknown>) =>
  Promise.race([
    event.then(() => true),
    new Promise((late) => setTimeout(late, milliseconds, false)),
  ])

const nextPaint = () => new Promise(requestAnimationFrame)

async function untilCapturedAfter(time: number, screen: HTMLVideoElement): Promise<void> {
  const { captureTime, presentationTime } = await new Promise<VideoFrameCallbackMetadata>((show) =>
    screen.requestVideoFrameCallback((_, frame) => show(frame)),
  )
  if ((captureTime ?? presentationTime) < time) await untilCapturedAfter(time, screen)
}

/**
 * Completes when the shared screen shows this window as it is now. A screen that rests gives no
 * new pictures, and a hidden window does not paint: neither is waited for longer than the patience.
 */
export async function untilScreenIsCurrent(
  screen: HTMLVideoElement,
  patienceMs: number,
): Promise<void> {
  for (let reflection = 0; reflection < VISIBLE_REFLECTIONS; reflection++) {
    const isPainted = await within(patienceMs, nextPaint().then(nextPaint))
    const isCaptured =
      isPainted && (await within(patienceMs, untilCapturedAfter(performance.now(), screen)))
    if (!isCaptured) return
  }
}
