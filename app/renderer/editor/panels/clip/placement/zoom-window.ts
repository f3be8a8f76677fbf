/*
 * Does the geometry of the crop and zoom window, without state. A zoom centre is a fraction of the
 * cropped rectangle, not of the whole picture, and clampZoom and pictureBehind both convert it
 * using the crop's offset and visible size.
 */
import type { Crop, Zoom } from '@kavrix/editor-document'

import type { PictureSize } from '../../../canvas/views/index.ts'

const FRAME_SHARE = 0.705

export type Rectangle = PictureSize & { left: number; top: number }

/** How much of the source a crop leaves, across and down. */
export function visibleFractionsOf(crop: Crop | undefined): PictureSize {
  if (!crop) return { width: 1, height: 1 }
  return { width: 1 - crop.left - crop.right, height: 1 - crop.top - crop.bottom }
}

/** The window may leave the cropped rectangle, but never the picture. */
export function clampZoom(crop: Crop | undefined, zoom: Zoom): Required<Zoom> {
  const { factor, centerX = 0.5, centerY = 0.5 } = zoom
  const visible = visibleFractionsOf(crop)
  // Half the window must fit on either side of the centre. Uncropped at factor 2, half is 0.25 and
  // the centre stays within 0.25 to 0.75; at factor 1 only 0.5 is left.
  function held(centre: number, start: number, length: number): number {
    const half = length / factor / 2
    return Math.min((1 - half - start) / length, Math.max((half - start) / length, centre))
  }
  return {
    factor,
    centerX: held(centerX, crop?.left ?? 0, visible.width),
    centerY: held(centerY, crop?.top ?? 0, visible.height),
  }
}

/**
 * Takes the largest rectangle of this shape that fits the area, shrinks it to leave a margin for
 * the surrounding picture, and centres it.
 */
export function frameIn(area: PictureSize, aspect: number): Rectangle {
  const width = Math.min(area.width, area.height * aspect) * FRAME_SHARE
  const height = width / aspect
  return { left: (area.width - width) / 2, top: (area.height - height) / 2, width, height }
}

/** Where the whole picture lies when the zoomed window fills the frame. */
export function pictureBehind(frame: Rectangle, crop: Crop | undefined, zoom: Zoom): Rectangle {
  const { factor, centerX = 0.5, centerY = 0.5 } = zoom
  const visible = visibleFractionsOf(crop)
  // With half the width visible, a 200 pixel frame at factor 2 needs a picture 200 / 0.5 * 2 = 800
  // pixels wide.
  const width = (frame.width / visible.width) * factor
  const height = (frame.height / visible.height) * factor
  return {
    left: frame.left + frame.width / 2 - ((crop?.left ?? 0) + visible.width * centerX) * width,
    top: frame.top + frame.height / 2 - ((crop?.top ?? 0) + visible.height * centerY) * height,
    width,
    height,
  }
}
