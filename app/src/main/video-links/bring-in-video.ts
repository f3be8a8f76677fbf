/*
 * Takes one link from download to registered library file. The download and any conversion happen
 * in the job's work folder; only the finished file is renamed into the library folder, the parent
 * of the work folder, and then registered. Progress goes out through `report` on the way, and one
 * abort signal covers both the download and the conversion. How the job ends decides whether the
 * work folder is removed.
 */
import { mkdir, rm } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'

import type {
  DesktopLinkDownloadProgress,
  DesktopLinkDownloadRequest,
  DesktopLinkedVideoInfo,
  DesktopMediaFile,
} from '@kavrix/desktop-bridge'
import { downloadLinkedVideo, FfprobeFailedError, resolveFfmpeg } from '@kavrix/desktop-media'
import type { DownloadedLinkedVideo, LinkedVideoInfo, YtDlpProgress } from '@kavrix/desktop-media'

import { engineReadyVideo } from '../media-library/index.ts'
import type { MediaRegistry } from '../media-library/index.ts'
import { moveIntoLibrary } from './library-place.ts'
import { videoLinkFileNameOf } from './video-link-file-name.ts'
import type { YtDlpBinary } from './yt-dlp-binary.ts'

/**
 * The code here doesn't know the job id; whoever supplies `report` adds it.
 */
export type ProgressWithoutJob = Omit<DesktopLinkDownloadProgress, 'jobId'>

export type LinkedVideoJob = {
  request: DesktopLinkDownloadRequest
  ytDlp: YtDlpBinary
  registry: Pick<MediaRegistry, 'register' | 'list' | 'locate'>
  /** Where the tools work, inside the library folder that the finished file moves to. */
  workFolder: string
  report: (progress: ProgressWithoutJob) => void
  signal: AbortSignal
}

class UnregisteredDownloadError extends Error {
  override readonly name = 'UnregisteredDownloadError'

  constructor(path: string) {
    super(`${path} was downloaded but the media library did not accept it`)
  }
}

/**
 * Gives 0.1 for 100 of 1000 bytes, and 1 for 1200 of 1000, since a total can prove too low. With a
 * missing or zero total there is no fraction, rather than a division by zero.
 */
const fractionOf = ({ downloadedBytes, totalBytes }: YtDlpProgress): number | undefined =>
  totalBytes && totalBytes > 0 ? Math.min(downloadedBytes / totalBytes, 1) : undefined

const bridgeInfoOf = (info: LinkedVideoInfo): DesktopLinkedVideoInfo => {
  const { id, title, durationSeconds, uploader, thumbnailUrl } = info
  return { id, title, durationSeconds, uploader, thumbnailUrl }
}

const fetchVideo = async (job: LinkedVideoJob): Promise<DownloadedLinkedVideo> => {
  const { request, ytDlp, workFolder, report, signal } = job
  const binaries = { ytDlp: await ytDlp.path(), ffmpeg: resolveFfmpeg() }
  // Creates the library folder, not the work folder itself.
  await mkdir(dirname(workFolder), { recursive: true })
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

const placeInLibrary = async (
  { path, info }: DownloadedLinkedVideo,
  { registry, workFolder, report, signal }: LinkedVideoJob,
): Promise<string> => {
  // The converted file is written beside the download, so removing the work folder also removes a
  // half-written one.
  const ready = await engineReadyVideo({
    input: path,
    output: `${path}.converted.mp4`,
    signal,
    onTranscodeProgress: (fraction) => report({ phase: 'transcoding', fraction }),
  })
  // The extension comes from the file that is ready, as a conversion can turn an .mkv into an
  // .mp4.
  const libraryPath = join(dirname(workFolder), videoLinkFileNameOf(info, extname(ready)))
  return moveIntoLibrary(ready, libraryPath, registry)
}

/**
 * Runs in a `finally`, where a rejection would replace the job's own result or error, so a failed
 * removal is only logged.
 */
const removeFolder = (folder: string): Promise<void> =>
  rm(folder, { recursive: true, force: true }).catch((error: unknown) => {
    console.warn('Could not remove what a download left', error)
  })

/**
 * Downloads a linked video, makes it one that the editor engine decodes, and registers it. What a
 * failure leaves spares the next attempt the download, unless it is no media at all.
 */
export const bringInVideo = async (
  job: LinkedVideoJob,
): Promise<{ media: DesktopMediaFile; info: DesktopLinkedVideoInfo }> => {
  // Stays false on success, when the finished file has already moved out and the rest can go.
  let isLeftForLater = false
  try {
    const downloaded = await fetchVideo(job)
    const path = await placeInLibrary(downloaded, job)
    job.report({ phase: 'registering' })
    const [media] = await job.registry.register([path])
    // Registering answers with a list, and an empty one means that the file was not accepted.
    if (!media) throw new UnregisteredDownloadError(path)
    return { media, info: bridgeInfoOf(downloaded.info) }
  } catch (error) {
    // A cancelled job leaves nothing, and a file that ffprobe can't read would only fail again.
    // After other errors the folder stays.
    isLeftForLater = !job.signal.aborted && !(error instanceof FfprobeFailedError)
    throw error
  } finally {
    if (!isLeftForLater) await removeFolder(job.workFolder)
  }
}
