export type Press = { clientX: number; pointerId: number }

type PointerFollower = {
  onMove?: (clientX: number) => void
  /** Runs once per display frame, however many moves there were. */
  onFrame: (clientX: number) => void
  onRelease?: (clientX: number) => void
}

/** Follows a pressed pointer anywhere on the page. Returns the way to give it up unreleased. */
export function followPointer(press: Press, follower: PointerFollower): () => void {
  const listening = new AbortController()
  let { clientX } = press
  let frame = requestAnimationFrame(function step() {
    frame = requestAnimationFrame(step)
    follower.onFrame(clientX)
  })

  function stop(): void {
    cancelAnimationFrame(frame)
    listening.abort()
  }

  function take(event: PointerEvent): void {
    if (event.pointerId !== press.pointerId) return
    if (event.type !== 'pointercancel') clientX = event.clientX
    follower.onMove?.(clientX)
    if (event.type === 'pointermove') return
    stop()
    // On a busy machine the last move may not have had its frame yet.
    follower.onFrame(clientX)
    follower.onRelease?.(clientX)
  }

  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
    window.addEventListener(type, take, { signal: listening.signal, capture: true })
  }
  return stop
}
