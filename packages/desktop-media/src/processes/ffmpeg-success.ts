import type { RunResult } from './run-process.ts'

/** Indented lines are the file's own texts. */
const READ_FAILURE = /^\S.*: Input\/output error$/m

/**
 * When a disk or a network share fails under a video, ffmpeg ends it there and reports success. The
 * short file would be taken for the whole video.
 */
export const hasFfmpegSucceeded = ({ exitCode, stderr }: RunResult): boolean =>
  exitCode === 0 && !READ_FAILURE.test(stderr)
