/*
 * Decides what is uploaded for a registered media file: the file itself unless it is a video, and
 * for a video a re-encoded copy. A saved copy that is still current is used at once; otherwise a
 * job probes the file, encodes it, hashes the result and saves an entry in the index. Running jobs
 * share a map keyed by the file's hash, so that requests for the same video join one job and a
 * cancel can find it. Errors become "failed" answers instead of rejections.
 */
import { chmod, mkdir, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'

import type {
  DesktopMediaFile,
  DesktopMediaProcessing,
  DesktopUploadCopy,
  DesktopUploadCopyFailureCode,
  DesktopUploadSource,
} from '@kavrix/desktop-bridge'
import {
  BinaryUnavailableError,
  displayedFrameSize,
  failureMessageOf,
  FfmpegMissingError,
  isUploadCopyCurrent,
  makeUploadCopy,
  PARTIAL_ENDING,
  probeMedia,
  ProcessAbortedError,
  ProcessStartError,
  resolveFfmpeg,
  resolveFfprobe,
  UploadCopyCancelledError,
} from '@kavrix/desktop-media'

import { uploadCopyUrlOf } from '../../shared/app-origin.ts'
import { hashFile } from './file-hash.ts'
import { UPLOAD_COPY_MIME_TYPE } from './media-protocol.ts'
import type { MediaRegistry } from './media-registry.ts'
import type { UploadCopyEntry, UploadCopyIndex } from './upload-copy-index.ts'

type Report = (processing: DesktopMediaProcessing) => void

/**
 * The result does not reject on a failed encode: work turns the error into an answer, so several
 * callers may wait for it.
 */
type UploadCopyJob = { control: AbortController; result: Promise<DesktopUploadSource> }

export type UploadSources = {
  /** What to upload for a registered file. Every trouble is a "failed" answer. */
  uploadSource(hash: string, report: Report): Promise<DesktopUploadSource>
  /**
   * Does nothing when no job runs for the hash.
   */
  cancel(hash: string): void
  cancelAll(): void
}

export type UploadSourcesOptions = {
  registry: Pick<MediaRegistry, 'locate'>
  uploadCopies: Pick<UploadCopyIndex, 'copyOf' | 'save'>
  /** The folder that the copies lie in. */
  directory: string
}

const uploadCopyOf = (entry: UploadCopyEntry): DesktopUploadCopy => {
  const { hash, sizeBytes, width, height, original } = entry
  const url = uploadCopyUrlOf(hash)
  return { hash, url, sizeBytes, mimeType: UPLOAD_COPY_MIME_TYPE, width, height, original }
}

const failed = (code: DesktopUploadCopyFailureCode, message: string): DesktopUploadSource => ({
  kind: 'failed',
  failure: { code, message },
})

/**
 * Cancelling is checked first, because an aborted run may surface as some other error, which would
 * otherwise be reported as a failed transcode.
 */
const failureCodeOf = (error: unknown, isCancelled: boolean): DesktopUploadCopyFailureCode => {
  if (
    isCancelled ||
    error instanceof UploadCopyCancelledError ||
    error instanceof ProcessAbortedError
  ) {
    return 'cancelled'
  }
  const isToolMissing =
    error instanceof FfmpegMissingError ||
    error instanceof BinaryUnavailableError ||
    error instanceof ProcessStartError
  return isToolMissing ? 'ffmpeg-missing' : 'transcode-failed'
}

/** Other users of this computer may not look into the folder. */
const OWNER_ONLY = 0o700

/** Whoever removes a video asks for no new copy of it, which would replace the old piece. */
const tidyCopies = async (directory: string): Promise<void> => {
  // Earlier versions left it open.
  await chmod(directory, OWNER_ONLY).catch(() => undefined)
  const names = await readdir(directory).catch(() => [])
  const cutOff = names.filter((name) => name.endsWith(PARTIAL_ENDING))
  // Neither a missing folder nor a file that cannot be removed makes this reject, since encodeCopy
  // awaits the promise much later.
  await Promise.allSettled(cutOff.map((name) => rm(join(directory, name))))
}

export const createUploadSources = ({
  registry,
  uploadCopies,
  directory,
}: UploadSourcesOptions): UploadSources => {
  const jobs = new Map<string, UploadCopyJob>()
  // No job runs yet, so whatever is unfinished was left behind by a crash.
  const isTidy = tidyCopies(directory)

  const encodeCopy = async (
    file: DesktopMediaFile,
    report: Report,
    signal: AbortSignal,
  ): Promise<DesktopUploadSource> => {
    const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }
    const { video, durationSeconds } = await probeMedia({ path: file.path, binaries, signal })
    if (!video) return failed('not-a-video', `${file.name} has no video stream`)
    const reportFraction = (fraction: number): void =>
      report({ hash: file.hash, name: file.name, fraction, stage: 'upload-copy' })
    reportFraction(0)
    // A copy started before the tidying ends could lose its own partial file to it.
    await isTidy
    await mkdir(directory, { recursive: true, mode: OWNER_ONLY })
    const copy = await makeUploadCopy({
      input: file.path,
      output: join(directory, `${file.hash}.mp4`),
      video,
      durationSeconds,
      binaries,
      signal,
      onProgress: ({ fraction }) => reportFraction(fraction),
    })
    const { path, sizeBytes, width, height, madeForShortSide } = copy
    // The entry is identified by the hash of the copy's own bytes, while original.hash is that of
    // the source video. The source's frame rate gives way to the copy's when the probe finds no
    // average rate or none at all.
    const entry: UploadCopyEntry = {
      hash: await hashFile(path),
      path,
      sizeBytes,
      width,
      height,
      madeForShortSide,
      original: {
        hash: file.hash,
        ...displayedFrameSize(video),
        fps: video.hasNoAverageRate ? copy.fps : (video.fps ?? copy.fps),
        sizeBytes: file.sizeBytes,
      },
    }
    await uploadCopies.save(entry, file.path)
    return { kind: 'copy', copy: uploadCopyOf(entry) }
  }

  const startJob = (file: DesktopMediaFile, report: Report): UploadCopyJob => {
    const control = new AbortController()
    const work = async (): Promise<DesktopUploadSource> => {
      try {
        return await encodeCopy(file, report, control.signal)
      } catch (error) {
        return failed(failureCodeOf(error, control.signal.aborted), failureMessageOf(error))
      } finally {
        // Runs before the result settles, so whoever waited for a cancelled job no longer finds it
        // in the map.
        jobs.delete(file.hash)
      }
    }
    // Work runs at once up to its first await. Even if encodeCopy fails there, the await in work
    // puts off the delete until the job is in the map.
    const job = { control, result: work() }
    jobs.set(file.hash, job)
    return job
  }

  const chooseSource = async (hash: string, report: Report): Promise<DesktopUploadSource> => {
    const file = await registry.locate(hash)
    if (!file) return failed('not-registered', `No media with hash ${hash} is on this computer`)
    if (file.kind !== 'video') return { kind: 'original', file }
    const saved = await uploadCopies.copyOf(file.hash)
    if (saved && isUploadCopyCurrent(saved)) return { kind: 'copy', copy: uploadCopyOf(saved) }
    // There is no await between this lookup and the set in startJob, so two requests cannot both
    // start a job here. Whoever joins a running one gets its result, but their own report is not
    // called.
    const job = jobs.get(file.hash) ?? startJob(file, report)
    if (!job.control.signal.aborted) return job.result
    // Whoever asks after a cancel wants a copy, not the answer to the cancelled request.
    await job.result
    // Begins anew, since the cancelled job may still have saved a copy before it ended.
    return chooseSource(hash, report)
  }

  return {
    uploadSource: (hash, report) =>
      chooseSource(hash, report).catch((error: unknown) =>
        failed(failureCodeOf(error, false), failureMessageOf(error)),
      ),
    cancel: (hash) => jobs.get(hash)?.control.abort(),
    cancelAll() {
      for (const { control } of jobs.values()) control.abort()
    },
  }
}
