import { rename, stat } from 'node:fs/promises'

import type { ProbedVideo } from '../probing/ffprobe-output.ts'
import { displayedFrameSize } from '../probing/frame-size.ts'
import { probeMedia } from '../probing/probe-media.ts'
import type { FfmpegProgress } from '../processes/ffmpeg-progress.ts'
import { frameTimingOf } from '../processes/frame-timing.ts'
import { partialPathOf, removeUnfinished } from '../processes/partial-file.ts'
import { ProcessAbortedError, ProcessStartError } from '../processes/process-errors.ts'
import { runFfmpeg } from '../processes/run-ffmpeg.ts'
import { toneMappingOf } from '../processes/tone-mapping.ts'
import { createTurns } from '../processes/turns.ts'
import type { ToolPaths } from '../resolve-binaries.ts'
import { uploadCopyArgs } from './upload-copy-args.ts'
import {
  FfmpegMissingError,
  UploadCopyCancelledError,
  UploadCopyTranscodeFailedError,
} from './upload-copy-errors.ts'
import { UPLOAD_COPY_SHORT_SIDE, uploadCopyFrameSize } from './upload-copy-frame-size.ts'

export type UploadCopyRequest = {
  input: string
  output: string
  /** The source's own video stream and duration. */
  video: ProbedVideo
  durationSeconds: number | undefined
  binaries: Pick<ToolPaths, 'ffmpeg' | 'ffprobe'>
  onProgress?: (progress: FfmpegProgress) => void
  signal?: AbortSignal
}

export type MadeUploadCopy = {
  path: string
  sizeBytes: number
  width: number
  height: number
  fps: number
  durationSeconds: number
  madeForShortSide: number
}

/** Each takes half a GiB of memory for a video of 4K. */
const takeTurn = createTurns(3)

const encode = async (request: UploadCopyRequest, partialPath: string): Promise<void> => {
  const { input, video, durationSeconds, binaries, onProgress, signal } = request
  const size = uploadCopyFrameSize(displayedFrameSize(video))
  const { hasNoAverageRate, hdrColours } = video
  const { ffmpeg } = binaries
  const toneMapping = await toneMappingOf(hdrColours, ffmpeg, signal)
  const frameTiming = await frameTimingOf(hasNoAverageRate, ffmpeg, signal)
  const args = uploadCopyArgs(input, partialPath, { size, frameTiming, toneMapping })
  await runFfmpeg({ ffmpeg, args, signal, durationSeconds, onProgress })
}

const describeEncodedCopy = async (
  path: string,
  { binaries, signal }: UploadCopyRequest,
): Promise<Omit<MadeUploadCopy, 'path' | 'madeForShortSide'>> => {
  const { video, durationSeconds } = await probeMedia({ path, binaries, signal })
  if (video?.fps === undefined || durationSeconds === undefined) {
    throw new UploadCopyTranscodeFailedError(`${path} has no readable video stream`)
  }
  const { size } = await stat(path)
  return { sizeBytes: size, ...displayedFrameSize(video), fps: video.fps, durationSeconds }
}

const uploadCopyErrorOf = (error: unknown, { input, signal }: UploadCopyRequest): Error => {
  if (error instanceof UploadCopyTranscodeFailedError) return error
  if (signal?.aborted || error instanceof ProcessAbortedError) {
    return new UploadCopyCancelledError(input)
  }
  if (error instanceof ProcessStartError) return new FfmpegMissingError(error)
  return new UploadCopyTranscodeFailedError(
    `Could not make the upload copy of ${input}: ${String(error)}`,
    {
      cause: error,
    },
  )
}

/** Writes a light copy of a video; a copy that fails leaves no file. */
export const makeUploadCopy = async (request: UploadCopyRequest): Promise<MadeUploadCopy> => {
  const { output } = request
  const partialPath = partialPathOf(output)
  try {
    await removeUnfinished(partialPath)
    await takeTurn(() => encode(request, partialPath), request.signal)
    const described = await describeEncodedCopy(partialPath, request)
    await rename(partialPath, output)
    return { path: output, ...described, madeForShortSide: UPLOAD_COPY_SHORT_SIDE }
  } catch (error) {
    await removeUnfinished(partialPath)
    throw uploadCopyErrorOf(error, request)
  }
}
