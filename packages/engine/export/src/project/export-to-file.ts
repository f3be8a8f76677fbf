import type { CompositionSnapshot } from '@kavrix/engine/planning'

import {
  CANCELLED_REASON,
  errorOf,
  type ExportWarning,
  type OutputSink,
} from '../encoding/index.ts'
import { exportProject, type ExportResult, type ProjectExportOptions } from './export-project.ts'

/** A file that the desktop has opened for an export. */
export type DesktopExportTarget = {
  path: string
  write(bytes: Uint8Array, position: number): Promise<void>
  close(): Promise<{ path: string }>
  /** Closes the file and deletes it. */
  abort(): Promise<void>
}

export type FileExportRequest = Omit<ProjectExportOptions, 'sink' | 'audio' | 'decoding'> & {
  target: DesktopExportTarget
}

export type FileExportResult = {
  path: string
  frameCount: number
  durationSeconds: number
  warnings: ExportWarning[]
}

/** Its writes reach the file one at a time, and its abort comes after the last of them. */
function createFileSink(target: DesktopExportTarget) {
  let writes = Promise.resolve()
  let aborting: Promise<void> | undefined
  let closedPath: string | undefined
  const abort = (): Promise<void> =>
    (aborting ??= Promise.allSettled([writes]).then(() => target.abort()))
  const sink: OutputSink = {
    write(bytes, position) {
      const copy = bytes.slice()
      writes = writes.then(() => (aborting ? undefined : target.write(copy, position)))
      return writes
    },
    async close() {
      try {
        await writes
        closedPath = (await target.close()).path
        return { closed: true }
      } catch (error) {
        return { closed: false, error: errorOf(error) }
      }
    },
    // Its failure is told by whoever waits for the same abort when the export has ended.
    abort: () => void abort().catch(() => undefined),
  }
  return { sink, abort, closedPath: () => closedPath }
}

/** Ends with the file closed, or fails with the file deleted; a cancel fails as "AbortError". */
async function exportToNativeFile<Outcome extends Pick<ExportResult, 'error' | 'cancelled'>>(
  target: DesktopExportTarget,
  run: (sink: OutputSink) => Promise<Outcome>,
): Promise<{ path: string; outcome: Outcome }> {
  const file = createFileSink(target)
  try {
    const outcome = await run(file.sink)
    if (outcome.error) throw outcome.error
    if (outcome.cancelled) throw new DOMException(CANCELLED_REASON, 'AbortError')
    const path = file.closedPath()
    if (path === undefined) throw new Error('Native export produced no closed output')
    return { path, outcome }
  } catch (error) {
    await file.abort().catch((abortError: unknown) => {
      throw new AggregateError([error, abortError], errorOf(error).message)
    })
    throw error
  }
}

export async function exportSessionToFile(
  snapshot: CompositionSnapshot,
  { target, ...options }: FileExportRequest,
): Promise<FileExportResult> {
  const { path, outcome } = await exportToNativeFile(target, (sink) =>
    exportProject(snapshot, { ...options, audio: 'mix', decoding: 'latency', sink }),
  )
  const { frameCount, durationSeconds, warnings } = outcome
  return { path, frameCount, durationSeconds, warnings }
}
