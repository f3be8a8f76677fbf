import type { TraceSession } from './trace-session.ts'

const FIRST_RETRY_MS = 1_000
const LONGEST_RETRY_MS = 300_000

/** Puts a session's next attempt off, for longer after each failure. */
export type BackOff = (session: TraceSession) => void

/** `random` gives from 0 up to 1. */
export const createBackOff =
  (now: () => number, random: () => number): BackOff =>
  (session) => {
    session.failures += 1
    const delay = Math.min(LONGEST_RETRY_MS, FIRST_RETRY_MS * 2 ** (session.failures - 1))
    session.retryAt = now() + delay * (0.8 + 0.4 * random())
  }
