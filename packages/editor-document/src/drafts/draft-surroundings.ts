import { watchConnectivity } from './watch-connectivity.ts'

/** What the drafts learn from the browser. */
export type DraftSurroundings = {
  now: () => number
  /** Returns what cancels it. */
  startTimer: (action: () => void, delayMs: number) => () => void
  isOnline: () => boolean
  watchConnectivity: typeof watchConnectivity
}

export const browserSurroundings: DraftSurroundings = {
  now: Date.now,
  startTimer: (action, delayMs) => {
    const timer = setTimeout(action, delayMs)
    return () => clearTimeout(timer)
  },
  isOnline: () => navigator.onLine,
  watchConnectivity,
}
