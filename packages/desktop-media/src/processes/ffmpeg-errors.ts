/*
 * Carries the exit status and the end of the error output of a failed ffprobe or ffmpeg run, both
 * in the message and as fields. The fixed code tells the two apart without reading the message.
 */
import { DesktopMediaError } from '../desktop-media-error.ts'

export class FfprobeFailedError extends DesktopMediaError {
  readonly name = 'FfprobeFailedError'
  readonly code = 'ffprobe-failed'
  readonly exitCode: number | null
  readonly stderrTail: string

  constructor(exitCode: number | null, stderrTail: string) {
    super(`ffprobe exited with ${exitCode}: ${stderrTail}`)
    this.exitCode = exitCode
    this.stderrTail = stderrTail
  }
}

export class FfmpegFailedError extends DesktopMediaError {
  readonly name = 'FfmpegFailedError'
  readonly code = 'ffmpeg-failed'
  /**
   * Null after a signal. It can be 0, since runFfmpeg also fails a run whose error output reports
   * a read failure.
   */
  readonly exitCode: number | null
  readonly stderrTail: string

  constructor(exitCode: number | null, stderrTail: string) {
    super(`ffmpeg exited with ${exitCode}: ${stderrTail}`)
    this.exitCode = exitCode
    this.stderrTail = stderrTail
  }
}
