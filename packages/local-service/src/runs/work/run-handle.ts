import { enterStage, type RunStage } from '../record/run-progress.ts'
import type { StoredRun } from '../record/stored-run.ts'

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

export const enter = (handle: RunHandle, stage: RunStage, at: string): void =>
  void handle.change({ progress: enterStage(running(handle).progress, stage, at) })

export const fail = (handle: RunHandle, at: string): StoredRun =>
  handle.change({ status: 'FAILED', reason: 'INTERNAL', finishedAt: at })
