export type VirtualClock = ReturnType<typeof createVirtualClock>

type Timer = { at: number; action: () => void }

/** A clock that moves only when it is told to, and then lets everything happen in its order. */
export function createVirtualClock() {
  let now = Date.UTC(2026, 0, 1)
  const timers = new Set<Timer>()

  const nextBefore = (end: number): Timer | undefined =>
    [...timers].filter(({ at }) => at <= end).reduce<Timer | undefined>(earlierOf, undefined)

  return {
    now: () => now,
    startTimer: (action: () => void, delayMs: number) => {
      const timer = { at: now + delayMs, action }
      timers.add(timer)
      return () => void timers.delete(timer)
    },
    async advance(durationMs: number): Promise<void> {
      const end = now + durationMs
      await settled()
      for (let next = nextBefore(end); next; next = nextBefore(end)) {
        timers.delete(next)
        now = next.at
        next.action()
        await settled()
      }
      now = end
    },
  }
}

function earlierOf(earliest: Timer | undefined, timer: Timer): Timer {
  return earliest && earliest.at <= timer.at ? earliest : timer
}

/** Once everything that waits for no clock has run. */
function settled(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.addEventListener('message', () => {
      port1.close()
      resolve()
    })
    port1.start()
    port2.postMessage(undefined)
  })
}
