/*
 * Times a piece of work against a baseline and reports the quotient, which says more than bare
 * seconds on a machine of unknown speed. compare runs the two in alternation through secondsOf and
 * hands the two minima to ratioLine. The helpers for sources and whole files give the measures
 * input to work on.
 */
import type { ByteSource } from '../../packages/engine/engine/src/bytes/index.ts'
import { createHttpRangeSource } from '../../packages/engine/engine/src/index.ts'

export const secondsOf = async (work: () => unknown): Promise<number> => {
  const start = performance.now()
  await work()
  return (performance.now() - start) / 1000
}

/** The two take turns, so that a busy machine slows both; the fastest round of each counts. */
export const compare = async (
  name: string,
  work: () => unknown,
  baseline: () => unknown,
  rounds = 3,
): Promise<string> => {
  let best = Infinity
  let baselineBest = Infinity
  for (let round = 0; round < rounds; round += 1) {
    // With rounds at 0 both minima would stay Infinity and the ratio would read NaN.
    baselineBest = Math.min(baselineBest, await secondsOf(baseline))
    best = Math.min(best, await secondsOf(work))
  }
  return ratioLine(name, best, baselineBest)
}

/**
 * Below 1 the work beat the baseline; 3 s against 2 s gives 1.50.
 */
export const ratioLine = (name: string, seconds: number, baselineSeconds: number): string =>
  `${name}: ${(seconds / baselineSeconds).toFixed(2)} (${seconds.toFixed(2)} s against ${baselineSeconds.toFixed(2)} s)`

/** Every source is new to all caches. */
export const freshSource = (url: string): ByteSource =>
  createHttpRangeSource({ id: crypto.randomUUID(), url })

export const fetchWhole = async (url: string): Promise<void> => {
  const reader = (await fetch(url, { cache: 'no-store' })).body!.getReader()
  // Chunks are dropped as they arrive, so the file is never held whole.
  while (!(await reader.read()).done);
}
