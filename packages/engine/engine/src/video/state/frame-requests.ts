/*
 * Checks a frame request, then turns it into a position that counts on through repetitions and
 * into an empty want for the store to fill.
 */
import type { FrameRequest, FrameWant } from './frame-store.ts'
import { NOT_NEEDED } from './needs.ts'
import { frameKeyOf } from './positions.ts'

const checkFrameNumber = ({ asset, frameNumber }: FrameRequest): void => {
  const { length } = asset.video.frames
  if (Number.isInteger(frameNumber) && frameNumber >= 0 && frameNumber < length) return
  throw new RangeError(
    `Video frame ${frameNumber} of ${asset.assetId} is not one of its ${length} frames`,
  )
}

export const checkRequest = (request: FrameRequest): void => {
  checkFrameNumber(request)
  const { loop, caller } = request
  if (!loop || (Number.isSafeInteger(loop.repetition) && loop.repetition >= 0)) return
  throw new RangeError(`Video ${caller} repetition ${loop.repetition} is not a whole number from 0`)
}

/**
 * Frame 5 of a 30-frame video in repetition 2 gets position 65; without a loop the position is the
 * frame number.
 */
export const positionOfRequest = ({ asset, frameNumber, loop }: FrameRequest): number =>
  (loop?.repetition ?? 0) * asset.video.frames.length + frameNumber

/**
 * The key drops the repetition, so positions 5 and 65 of 30 frames share one.
 */
export const createWant = ({ asset }: FrameRequest, position: number): FrameWant => ({
  key: frameKeyOf(asset, position),
  asset,
  position,
  copies: new Map(),
  need: NOT_NEEDED,
  callers: new Set(),
  pulls: new Map(),
})
