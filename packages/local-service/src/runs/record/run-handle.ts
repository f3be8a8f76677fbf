import type { StoredRun } from './stored-run.ts'

/** One run as its work sees it: the newest state, and the way to change it. */
export type RunHandle = {
  current: () => StoredRun | undefined
  change: (changes: Partial<StoredRun>) => StoredRun
  /** Aborted when the run is cancelled. */
  signal: AbortSignal
}

/** Thrown between two steps when the run was cancelled meanwhile. */
export class RunCancelled extends Error {}

export function running(handle: RunHandle): StoredRun {
  const run = handle.current()
  if (!run || run.status === 'CANCELLED') throw new RunCancelled()
  return run
}
