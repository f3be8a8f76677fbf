/*
 * Runs link downloads as jobs that can be cancelled by id. Each job gets an abort controller in
 * `jobs` and then waits in a queue under its video's key, so that jobs for one video run in turn
 * while different videos run side by side. What the work throws becomes a `failed` outcome, and
 * the job's entry goes away at its end, however it ends.
 */
import { join } from 'node:path'

import type {
  DesktopLinkDownloadOutcome,
  DesktopLinkDownloadProgress,
  DesktopLinkDownloadRequest,
} from '@kavrix/desktop-bridge'

import { bringInVideo } from './bring-in-video.ts'
import type { LinkedVideoJob, ProgressWithoutJob } from './bring-in-video.ts'
import { createKeyedQueue } from './keyed-queue.ts'
import { videoLinkFailureOf } from './video-link-failure.ts'

export type VideoLinkDownloads = {
  /** Every ending is an answer; only a job id that is running already fails the call. */
  download(
    request: DesktopLinkDownloadRequest,
    onProgress: (progress: DesktopLinkDownloadProgress) => void,
  ): Promise<DesktopLinkDownloadOutcome>
  cancel(jobId: string): void
  cancelAll(): void
}

export type VideoLinkDownloadsOptions = Pick<LinkedVideoJob, 'ytDlp' | 'registry'> & {
  directory: string
}

class DuplicateDownloadJobError extends Error {
  override readonly name = 'DuplicateDownloadJobError'

  constructor(jobId: string) {
    super(`A download with job id ${jobId} is already running`)
  }
}

/** Links to one video differ in host and form, but all of them carry its id. */
const videoKeyOf = (url: string): string => {
  const { searchParams, pathname } = new URL(url)
  // `watch?v=abc`, `youtu.be/abc` and `/videos/abc/` all give `abc`; empty segments are skipped,
  // so a final slash does no harm.
  const id = searchParams.get('v') ?? pathname.split('/').findLast((part) => part !== '') ?? url
  // The key also names the work folder, so `../x` becomes `___x` and stays a single folder name.
  return id.replace(/[^\w-]/g, '_')
}

export const createVideoLinkDownloads = ({
  ytDlp,
  registry,
  directory,
}: VideoLinkDownloadsOptions): VideoLinkDownloads => {
  const jobs = new Map<string, AbortController>()
  const sameVideos = createKeyedQueue()

  return {
    async download(request, onProgress) {
      const { jobId, url } = request
      // Thrown before the `try`, or the `finally` would delete the entry of the job that is
      // running and nobody could cancel it.
      if (jobs.has(jobId)) throw new DuplicateDownloadJobError(jobId)
      const control = new AbortController()
      jobs.set(jobId, control)
      const { signal } = control
      const report = (progress: ProgressWithoutJob): void => onProgress({ jobId, ...progress })
      try {
        report({ phase: 'preparing' })
        // Throws for a text that is no URL, and inside the `try` that becomes a `failed` outcome.
        const videoKey = videoKeyOf(url)
        const workFolder = join(directory, `${videoKey}.download`)
        // Two downloads of one video would write the same files.
        const broughtIn = await sameVideos.run(videoKey, signal, () =>
          bringInVideo({ request, ytDlp, registry, workFolder, report, signal }),
        )
        return { kind: 'downloaded', jobId, ...broughtIn }
      } catch (error) {
        return { kind: 'failed', jobId, failure: videoLinkFailureOf(error, signal.aborted) }
      } finally {
        jobs.delete(jobId)
      }
    },

    // An unknown or finished id is ignored. The entry stays until the job has really ended, so its
    // id can't be used again before that.
    cancel: (jobId) => jobs.get(jobId)?.abort(),

    cancelAll() {
      for (const control of jobs.values()) control.abort()
    },
  }
}
