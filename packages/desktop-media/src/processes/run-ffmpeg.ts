import { FfmpegFailedError } from './ffmpeg-errors.ts'
import { parseFfmpegProgressLine } from './ffmpeg-progress.ts'
import type { FfmpegProgress } from './ffmpeg-progress.ts'
import { runProcess } from './run-process.ts'
import type { RunResult } from './run-process.ts'
import { stderrTail } from './stderr-tail.ts'

/** Indented lines are the file's own texts. */
const READ_FAILURE = /^\S.*: Input\/output error$/m

/**
 * When a disk or a network share fails under a video, ffmpeg ends it there and reports success. The
 * short file would be taken for the whole video.
 */
const hasSucceeded = ({ exitCode, stderr }: RunResult): boolean =>
  exitCode === 0 && !READ_FAILURE.test(stderr)

const FULL_DISK = /^.*(no space left on device|disk quota exceeded)/im

export const ffmpegFailureOf = ({ exitCode, stderr }: RunResult): FfmpegFailedError => {
  // An encoder ends with pages of figures, which would push the reason out of the tail.
  const [reason = ''] = FULL_DISK.exec(stderr) ?? []
  return new FfmpegFailedError(exitCode, `${reason}\n${stderrTail(stderr)}`.trim())
}

export type FfmpegRun = {
  ffmpeg: string
  args: readonly string[]
  signal?: AbortSignal
  /** Of the input, which progress is measured by. */
  durationSeconds?: number
  onProgress?: (progress: FfmpegProgress) => void
}

export const runFfmpeg = async (run: FfmpegRun): Promise<RunResult> => {
  const { ffmpeg, args, signal, durationSeconds, onProgress } = run
  const result = await runProcess({
    command: ffmpeg,
    args,
    signal,
    isInBackground: true,
    onStdoutLine(line) {
      const progress = parseFfmpegProgressLine(line, durationSeconds)
      if (progress) onProgress?.(progress)
    },
  })
  if (hasSucceeded(result)) return result
  throw ffmpegFailureOf(result)
}
