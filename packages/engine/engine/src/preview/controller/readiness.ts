import { describeIssues, SupersededIntentError } from '../intent/index.ts'
import type { PreviewIntentStore, PreviewIssue, PreviewPassResult } from '../intent/index.ts'

const READINESS_TIMEOUT_MS = 30_000
const READINESS_POLL_MS = 16

class PreviewIssueError extends Error {
  readonly issues: readonly PreviewIssue[]

  constructor(issues: readonly PreviewIssue[]) {
    const causes = issues.map(({ cause }) => cause)
    super(describeIssues(issues), { cause: causes.length === 1 ? causes[0] : causes })
    this.issues = issues
  }
}

/** The command failed for no other reason than media that did not open. */
export const isMissingMediaFailure = (error: unknown): boolean =>
  error instanceof PreviewIssueError && error.issues.every(({ code }) => code === 'media-missing')

/** A hidden page gets no animation frames, so its time does not count. */
const startVisibleClock = () => {
  let visibleMs = 0
  let shownAt = document.hidden ? undefined : performance.now()
  const elapsedMs = () => visibleMs + (shownAt === undefined ? 0 : performance.now() - shownAt)
  const follow = () => {
    visibleMs = elapsedMs()
    shownAt = document.hidden ? undefined : performance.now()
  }
  document.addEventListener('visibilitychange', follow)
  return { elapsedMs, stop: () => document.removeEventListener('visibilitychange', follow) }
}

const timeoutError = (issues: readonly PreviewIssue[]): Error => {
  const message = 'Native preview readiness timed out'
  if (issues.length === 0) return new Error(message)
  const cause = issues.map((issue) => issue.cause)
  return new Error(`${message}: ${describeIssues(issues)}`, { cause })
}

/** Polls, so that waiting adds no work to the passes. */
export const waitForReadiness = async (
  store: PreviewIntentStore,
  checkAlive: () => void,
  isReached: (result: PreviewPassResult) => boolean,
): Promise<void> => {
  const command = store.getCommand()
  const resultBefore = store.getResult()
  const clock = startVisibleClock()
  try {
    for (;;) {
      checkAlive()
      if (store.getCommand() !== command) throw new SupersededIntentError()
      const failure = store.getError()
      if (failure) throw failure
      // The issues of a pass before the command, a stall for one, may be mended by it.
      const result = store.getResult()
      const issues = result === resultBefore ? [] : (result?.errors ?? [])
      const lasting = issues.filter(({ retryable }) => !retryable)
      if (lasting.length > 0) throw new PreviewIssueError(lasting)
      if (result && isReached(result)) return
      if (clock.elapsedMs() > READINESS_TIMEOUT_MS) throw timeoutError(issues)
      await new Promise((resolve) => setTimeout(resolve, READINESS_POLL_MS))
    }
  } finally {
    clock.stop()
  }
}
