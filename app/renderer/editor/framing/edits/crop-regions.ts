import type { Crop } from '@kavrix/editor-document'

import type { PictureSize } from '../../canvas/views/index.ts'

/** A rectangle by its top left corner. */
export type Region = { x: number; y: number; width: number; height: number }

const NO_CROP: Crop = { left: 0, top: 0, right: 0, bottom: 0 }

export function cropToRegion({ left, top, right, bottom }: Crop = NO_CROP): Region {
  return { x: left, y: top, width: 1 - left - right, height: 1 - top - bottom }
}

export function regionToCrop({ x, y, width, height }: Region): Crop {
  const inset = (share: number) => Math.min(1, Math.max(0, share))
  return {
    left: inset(x),
    top: inset(y),
    right: inset(1 - x - width),
    bottom: inset(1 - y - height),
  }
}

/** Gives a crop the shape of a box. It keeps its centre and, where the picture allows, its width. */
export function fitCropToAspect(
  crop: Crop | undefined,
  aspect: number,
  picture: PictureSize,
): Crop {
  const region = cropToRegion(crop)
  const x = region.x + region.width / 2
  const y = region.y + region.height / 2
  const heightPerWidth = picture.width / picture.height / aspect
  const widest = 2 * Math.min(x, 1 - x)
  const tallest = 2 * Math.min(y, 1 - y)
  const width = Math.min(region.width, widest, tallest / heightPerWidth)
  const height = width * heightPerWidth
  return regionToCrop({ x: x - width / 2, y: y - height / 2, width, height })
}
