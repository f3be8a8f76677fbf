import { ApiError } from '../../../foundation/api/index.ts'

export type SilenceLimits = { beforeAnswerMs: number; withinAnswerMs: number }

/** Within an answer the assistant may look at hours of video before it says more. */
const SILENCE_LIMITS: SilenceLimits = { beforeAnswerMs: 120_000, withinAnswerMs: 600_000 }

/**
 * Gives up a request from which nothing is heard for so long that nothing will come, as if the
 * connection were lost: the person could never write again.
 */
export async function untilSilence<Answer>(
  signal: AbortSignal,
  ask: (signal: AbortSignal, noteLife: () => void) => Promise<Answer>,
  { beforeAnswerMs, withinAnswerMs } = SILENCE_LIMITS,
): Promise<Answer> {
  const silence = new AbortController()
  const endAfter = (ms: number) => setTimeout(() => silence.abort(), ms)
  let timer = endAfter(beforeAnswerMs)
  const noteLife = () => {
    clearTimeout(timer)
    timer = endAfter(withinAnswerMs)
  }
  try {
    return await ask(AbortSignal.any([signal, silence.signal]), noteLife)
  } catch (error) {
    throw silence.signal.aborted
      ? new ApiError({ status: 0, code: 'timeout', cause: error })
      : error
  } finally {
    clearTimeout(timer)
  }
}
