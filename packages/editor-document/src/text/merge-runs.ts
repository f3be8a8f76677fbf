import { deepEqual } from '../structure.ts'
import type { TextRun } from './text-definition.ts'

/** Neighbouring runs of one style become one, as every text must hold them. */
export function mergeEqualRuns(runs: readonly TextRun[]): TextRun[] {
  const merged: TextRun[] = []
  for (const run of runs) {
    const previous = merged.at(-1)
    if (previous && deepEqual(previous.style, run.style)) {
      merged[merged.length - 1] = { ...previous, end: run.end }
    } else {
      merged.push(run)
    }
  }
  return merged
}
