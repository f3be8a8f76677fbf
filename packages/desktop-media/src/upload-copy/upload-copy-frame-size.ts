import type { FrameSize } from '../probing/frame-size.ts'

export const UPLOAD_COPY_SHORT_SIDE = 720

const SMALLEST_EVEN_SIDE = 2

const evenAtOrBelow = (side: number): number =>
  Math.max(Math.floor(side / 2) * 2, SMALLEST_EVEN_SIDE)

const nearestEven = (side: number): number => Math.max(Math.round(side / 2) * 2, SMALLEST_EVEN_SIDE)

/** The size of a copy, from the size at which the source is shown. */
export const uploadCopyFrameSize = ({ width, height }: FrameSize): FrameSize => {
  const shortSide = Math.min(width, height)
  if (shortSide <= UPLOAD_COPY_SHORT_SIDE) {
    return { width: evenAtOrBelow(width), height: evenAtOrBelow(height) }
  }
  const scale = UPLOAD_COPY_SHORT_SIDE / shortSide
  return width <= height
    ? { width: UPLOAD_COPY_SHORT_SIDE, height: nearestEven(height * scale) }
    : { width: nearestEven(width * scale), height: UPLOAD_COPY_SHORT_SIDE }
}

/** Whether a copy that was saved earlier is what would be made today. */
export const isUploadCopyCurrent = (copy: {
  madeForShortSide: number | null
  original: FrameSize
}): boolean => {
  const { madeForShortSide, original } = copy
  if (madeForShortSide === null) return false
  if (madeForShortSide === UPLOAD_COPY_SHORT_SIDE) return true
  const shortSide = Math.min(original.width, original.height)
  return shortSide <= Math.min(madeForShortSide, UPLOAD_COPY_SHORT_SIDE)
}
