import { mkdir, rm } from 'node:fs/promises'
import { extname, join } from 'node:path'

import type {
  DesktopLinkDownloadOutcome,
  DesktopLinkDownloadProgress,
  DesktopLinkDownloadRequest,
  DesktopLinkedVideoInfo,
  DesktopMediaFile,
} from '@kavrix/desktop-bridge'
import { downloadLinkedVideo, FfprobeFailedError, resolveFfmpeg } from '@kavrix/desktop-media'
import type { DownloadedLinkedVideo, LinkedVideoInfo, YtDlpProgress } from '@kavrix/desktop-media'

import { engineReadyVideo } from '../media-library/index.ts'
import type { MediaRegistry } from '../media-library/index.ts'
import { createKeyedQueue } from './keyed-queue.ts'
import { moveIntoLibrary } from './library-place.ts'
import { videoLinkFailureOf } from './video-link-failure.ts'
import { videoLinkFileNameOf } from './video-link-file-name.ts'
import type { YtDlpBinary } from './yt-dlp-binary.ts'

type ProgressWithoutJob = Omit<DesktopLinkDownloadProgress, 'jobId'>

type Job = {
  request: DesktopLinkDownloadRequest
  /** Where the tools work, until the file moves to its place in the library. */
  workFolder: string
  report: (progress: ProgressWithoutJob) => void
  signal: AbortSignal
}

export type VideoLinkDownloads = {
  /** Every ending is an answer; only a job id that is running already fails the call. */
  download(
    request: DesktopLinkDownloadRequest,
    onProgress: (progress: DesktopLinkDownloadProgress) => void,
  ): Promise<DesktopLinkDownloadOutcome>
  cancel(jobId: string): void
  cancelAll(): void
}

export type VideoLinkDownloadsOptions = {
  ytDlp: YtDlpBinary
  registry: Pick<MediaRegistry, 'register' | 'list' | 'locate'>
  directory: string
}

export class DuplicateDownloadJobError extends Error {
  override readonly name = 'DuplicateDownloadJobError'

  constructor(jobId: string) {
    super(`A download with job id ${jobId} is already running`)
  }
}

export class UnregisteredDownloadError extends Error {
  override readonly name = 'UnregisteredDownloadError'

  constructor(path: string) {
    super(`${path} was downloaded but the media library did not accept it`)
  }
}

const fractionOf = ({ downloadedBytes, totalBytes }: YtDlpProgress): number | undefined =>
  totalBytes && totalBytes > 0 ? Math.min(downloadedBytes / totalBytes, 1) : undefined

const bridgeInfoOf = (info: LinkedVideoInfo): DesktopLinkedVideoInfo => {
  const { id, title, durationSeconds, uploader, thumbnailUrl } = info
  return { id, title, durationSeconds, uploader, thumbnailUrl }
}

const removeFolder = (folder: string): Promise<void> =>
  rm(folder, { recursive: true, force: true }).catch((error: unknown) => {
    console.warn('Could not remove what a download left', error)
  })

/** Links to one video differ in host and form, but all of them carry its id. */
const videoKeyOf = (url: string): string => {
  const { searchParams, pathname } = new URL(url)
  const id = searchParams.get('v') ?? pathname.split('/').findLast((part) => part !== '') ?? url
  return id.replace(/[^\w-]/g, '_')
}

export const createVideoLinkDownloads = ({
  ytDlp,
  registry,
  directory,
}: VideoLinkDownloadsOptions): VideoLinkDownloads => {
  const jobs = new Map<string, AbortController>()
  const sameVideos = createKeyedQueue()

  const fetchVideo = async (job: Job): Promise<DownloadedLinkedVideo> => {
    const { request, workFolder, report, signal } = job
    const binaries = { ytDlp: await ytDlp.path(), ffmpeg: resolveFfmpeg() }
    await mkdir(directory, { recursive: true })
    return downloadLinkedVideo({
      url: request.url,
      outputFolder: workFolder,
      binaries,
      cookiesFile: request.cookiesFile,
      signal,
      onTitle: (title) => report({ phase: 'preparing', title }),
      onProgress: (progress) =>
        report({
          phase: progress.phase,
          fraction: fractionOf(progress),
          downloadedBytes: progress.downloadedBytes,
          totalBytes: progress.totalBytes,
          bytesPerSecond: progress.bytesPerSecond,
          etaSeconds: progress.etaSeconds,
        }),
    })
  }

  const engineReadyDownload = async (
    { path, info }: DownloadedLinkedVideo,
    { report, signal }: Job,
  ): Promise<string> => {
    const ready = await engineReadyVideo({
      input: path,
      output: `${path}.converted.mp4`,
      signal,
      onTranscodeProgress: (fraction) => report({ phase: 'transcoding', fraction }),
    })
    const libraryPath = join(directory, videoLinkFileNameOf(info, extname(ready)))
    return moveIntoLibrary(ready, libraryPath, registry)
  }

  const registerDownload = async (path: string): Promise<DesktopMediaFile> => {
    const [media] = await registry.register([path])
    if (!media) throw new UnregisteredDownloadError(path)
    return media
  }

  const bringIn = async (job: Job): Promise<DesktopLinkDownloadOutcome> => {
    const downloaded = await fetchVideo(job)
    const path = await engineReadyDownload(downloaded, job)
    job.report({ phase: 'registering' })
    return {
      kind: 'downloaded',
      jobId: job.request.jobId,
      media: await registerDownload(path),
      info: bridgeInfoOf(downloaded.info),
    }
  }

  /** What a failure leaves spares the next attempt the download, unless it is no media at all. */
  const run = async (job: Job): Promise<DesktopLinkDownloadOutcome> => {
    let isLeftForLater = false
    try {
      return await bringIn(job)
    } catch (error) {
      isLeftForLater = !job.signal.aborted && !(error instanceof FfprobeFailedError)
      throw error
    } finally {
      if (!isLeftForLater) await removeFolder(job.workFolder)
    }
  }

  return {
    async download(request, onProgress) {
      const { jobId, url } = request
      if (jobs.has(jobId)) throw new DuplicateDownloadJobError(jobId)
      const control = new AbortController()
      jobs.set(jobId, control)
      const { signal } = control
      const report = (progress: ProgressWithoutJob): void => onProgress({ jobId, ...progress })
      try {
        report({ phase: 'preparing' })
        const videoKey = videoKeyOf(url)
        const workFolder = join(directory, `${videoKey}.download`)
        // Two downloads of one video would write the same files.
        return await sameVideos.run(videoKey, signal, () =>
          run({ request, workFolder, report, signal }),
        )
      } catch (error) {
        return { kind: 'failed', jobId, failure: videoLinkFailureOf(error, signal.aborted) }
      } finally {
        jobs.delete(jobId)
      }
    },

    cancel: (jobId) => jobs.get(jobId)?.abort(),

    cancelAll() {
      for (const control of jobs.values()) control.abort()
    },
  }
}
