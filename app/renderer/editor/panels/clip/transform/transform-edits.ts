/*
 * Works out the clip sizes and document changes that need more than one step: natural size,
 * cropping a side and resetting. Each edit passes the composition returned by one step into the
 * next, so the steps build on one another and the last result is returned.
 */
import {
  type Composition,
  type Crop,
  type FramedClip,
  isFramedClip,
  setClipOpacity,
  setTextStyle,
  type VisualClip,
} from '@kavrix/editor-document'

import type { OpenedMediaMap } from '../../../canvas/geometry/index.ts'
import { clipAssetId, type PictureSize, pictureSizeOf } from '../../../canvas/views/index.ts'
import { type ClipPart, framePart, placePart, visibleFractionsOf } from '../placement/index.ts'

const NO_CROP: Crop = { left: 0, top: 0, right: 0, bottom: 0 }

/** The size at which one pixel of the source is one pixel of the display. */
export function naturalClipSize(clip: VisualClip, media: OpenedMediaMap): PictureSize | undefined {
  if (clip.kind === 'text') return undefined
  const opened = media.get(clip.kind === 'lottie' ? clip.lottie.assetId : clipAssetId(clip))
  if (!opened) return undefined
  // A Lottie animation carries its own size and is returned without any crop applied.
  if ('kind' in opened && opened.kind === 'lottie') {
    return { width: opened.width, height: opened.height }
  }
  const { width, height } = pictureSizeOf(opened)
  const visible = visibleFractionsOf(clip.kind === 'lottie' ? undefined : clip.crop)
  return { width: width * visible.width, height: height * visible.height }
}

/** The box shrinks with the picture, which so keeps its scale on screen. */
export function cropSide(
  project: Composition,
  clip: FramedClip,
  part: ClipPart,
  side: keyof Crop,
  fraction: number,
): Composition {
  const crop = { ...(clip.crop ?? NO_CROP), [side]: fraction }
  const before = visibleFractionsOf(clip.crop)
  const after = visibleFractionsOf(crop)
  // Opposite sides may each be cropped by up to half, so together they can leave nothing. Refusing
  // that also keeps the next crop from dividing by a visible size of 0.
  if (after.width <= 0 || after.height <= 0) {
    throw new Error('Crop must leave a visible source rectangle')
  }
  // A box 800 wide with 0.8 of the source visible becomes 800 * 0.6 / 0.8 = 600 when 0.6 remains.
  return placePart(framePart(project, part, { crop }), part, {
    width: (clip.transform.width * after.width) / before.width,
    height: (clip.transform.height * after.height) / before.height,
  })
}

export function resetTransform(
  project: Composition,
  clip: VisualClip,
  part: ClipPart,
  media: OpenedMediaMap,
): Composition {
  const { width, height } = project.display
  const upright = { x: width / 2, y: height / 2, rotation: 0 }
  const centred = setClipOpacity(placePart(project, part, upright), clip.id, 1)
  // Text has no natural size, so its render scale is reset instead and the steps for crop and size
  // are skipped.
  if (clip.kind === 'text') return setTextStyle(centred, clip.id, { style: { renderScale: 1 } })
  const whole = isFramedClip(clip)
    ? framePart(centred, part, { crop: NO_CROP, cornerRadius: [0, 0, 0, 0] })
    : centred
  // The clip passed in still carries its old crop, so it is cleared here too; otherwise the size
  // would be that of the cropped picture. If the media is not open, the box keeps its size.
  const size = naturalClipSize(isFramedClip(clip) ? { ...clip, crop: NO_CROP } : clip, media)
  return size ? placePart(whole, part, size) : whole
}
