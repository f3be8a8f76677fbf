/*
 * Turns a demanded video frame and its copy sizes into one request, and the frame that answers it
 * into picture sources. Both halves name a copy by `frameCopyKey`, so `videoPictureSources` must
 * get sizes that `frameRequestOf` was given for the same demand.
 */
import { frameCopyKey, type FrameRequest, type HeldFrame } from '../../video/index.ts'
import type { VideoDemand } from '../plans/index.ts'
import { type CopySize, regionWindow } from './copy-sizes.ts'
import { withCells } from './image-sources.ts'
import type { PictureSource } from './visual-source.ts'

/** Asks for each distinct copy once. */
export function frameRequestOf(
  { asset, sourceFrameNumber, loop }: VideoDemand,
  sizes: readonly CopySize[],
  caller: string,
): FrameRequest {
  const copies = [...new Map(sizes.map((size) => [frameCopyKey(size), size])).values()]
  return { asset, frameNumber: sourceFrameNumber, loop, copies, caller }
}

function videoPictureOf(demand: VideoDemand, frame: HeldFrame, size: CopySize): PictureSource {
  const { width, height, step, region } = size
  const copy = frame.copies.get(frameCopyKey(size))
  // A frame nearby may stand in for the demanded one, but no other size may stand in for a copy: a
  // size that was never requested ends here with an error.
  if (!copy) {
    const part = JSON.stringify(region ?? 'all of it')
    throw new Error(
      `Video frame ${frame.frameNumber} of ${demand.key} holds no ${width} × ${height} copy of ${part}`,
    )
  }
  const window = regionWindow(demand.asset.video, region)
  const frames = { demanded: demand.sourceFrameNumber, delivered: frame.frameNumber }
  return { kind: 'picture', window, width, height, step, copy, frames }
}

export const videoPictureSources = (
  demand: VideoDemand,
  frame: HeldFrame,
  sizes: readonly CopySize[],
): PictureSource => withCells(sizes.map((size) => videoPictureOf(demand, frame, size)))
