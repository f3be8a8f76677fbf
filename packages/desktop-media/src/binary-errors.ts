/*
 * Reports that no bundled ffmpeg or ffprobe exists for this platform and processor, with a fixed
 * code and the binary's name for callers to branch on.
 */
import { DesktopMediaError } from './desktop-media-error.ts'

export type BundledBinary = 'ffmpeg' | 'ffprobe'

export class BinaryUnavailableError extends DesktopMediaError {
  readonly name = 'BinaryUnavailableError'
  readonly code = 'binary-unavailable'
  readonly binary: BundledBinary

  constructor(binary: BundledBinary) {
    super(`No bundled ${binary} binary for ${process.platform}-${process.arch}`)
    this.binary = binary
  }
}
