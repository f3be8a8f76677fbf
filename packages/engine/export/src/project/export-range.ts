/*
 * Settles which frames an export covers and tells beforehand whether it can run. A partial request
 * is first filled in from the project, then the complete range is checked against the project's
 * length, and after that the media is checked. Problems with the range or media are returned as a
 * reason and an error instead of being thrown, so the caller decides how to report them.
 */
import {
  type Composition,
  compositionDurationTicks,
  frameDurationTicks,
} from '@kavrix/editor-document'
import { MissingMediaError } from '@kavrix/engine'
import type { PictureFormat } from '@kavrix/engine/compositor'
import { checkProjectMedia, type CompositionSnapshot } from '@kavrix/engine/planning'

/** Frames are counted at the export's own rate, which leaves the project's grid as it is. */
export type ExportRange = { startFrame: number; frameCount: number; frameRate: number }

class ExportRangeError extends Error {
  override readonly name = 'ExportRangeError'
  readonly startFrame: number
  readonly frameCount: number
  readonly projectFrames: number

  constructor({ startFrame, frameCount }: ExportRange, projectFrames: number) {
    super(
      `Export range of ${frameCount} frames from frame ${startFrame} is not within the project's ${projectFrames} frames`,
    )
    this.startFrame = startFrame
    this.frameCount = frameCount
    this.projectFrames = projectFrames
  }
}

export class ExportFormatError extends Error {
  override readonly name = 'ExportFormatError'
  readonly format: PictureFormat
  readonly width: number
  readonly height: number

  constructor(format: PictureFormat, width: number, height: number) {
    super(
      `A ${width}x${height} project cannot be exported as ${format}: its width and height must be even`,
    )
    this.format = format
    this.width = width
    this.height = height
  }
}

/**
 * Rounds up, so a last frame that is only partly covered still counts: a project lasting 2.5
 * frames at the given rate has 3.
 */
const frameCountOf = (project: Composition, frameRate: number): number =>
  Math.ceil(compositionDurationTicks(project) / frameDurationTicks(frameRate))

/** By default from the first frame to the last, at the project's rate. */
export const exportRangeOf = (
  { project }: CompositionSnapshot,
  { startFrame = 0, frameCount, frameRate = project.timeline.fps }: Partial<ExportRange>,
): ExportRange => ({
  startFrame,
  frameCount: frameCount ?? frameCountOf(project, frameRate) - startFrame,
  frameRate,
})

/** Why the range cannot be exported, if it cannot. */
export function checkExportRange(
  { project, media, missingMedia }: CompositionSnapshot,
  range: ExportRange,
): { reason: string; error: Error } | undefined {
  const { startFrame, frameCount } = range
  const projectFrames = frameCountOf(project, range.frameRate)
  const isWhole = Number.isSafeInteger(startFrame) && Number.isSafeInteger(frameCount)
  // The end is exclusive: in a project of 30 frames, 20 frames from frame 10 fit, while 20 from
  // frame 11 do not. NaN and fractions fail the integer test. A start at or past the end with a
  // defaulted count gives a count below 1 and is refused here too.
  if (!isWhole || startFrame < 0 || frameCount < 1 || startFrame + frameCount > projectFrames) {
    const error = new ExportRangeError(range, projectFrames)
    return { reason: 'Export range is not within the project', error }
  }
  const uses = checkProjectMedia(project, media, missingMedia)
  if (uses.length === 0) return undefined
  return { reason: 'Export needs missing media', error: new MissingMediaError(uses) }
}
