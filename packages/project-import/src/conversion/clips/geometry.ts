/*
 * Works out the size of a clip and the reading of its transform from the saved style. A frame is
 * first restated as a plain cropped clip, then the style is checked and a missing picture size is
 * filled in from measurements, and only then is the transform read. Malformed values throw,
 * whereas an undefined result means that the picture has no usable size. The reading can later be
 * cut down to the crop, zoom and corners that have an effect.
 */
import type { CornerRadii, Crop, Zoom } from '@kavrix/editor-document'

import { reporterBelow } from '../../issues/index.ts'
import {
  clampCropToMedia,
  type ClipTransformReading,
  findStatefulRadiusTrack,
  readClipTransform,
} from '../../reader/index.ts'
import {
  expectSavedNumber,
  expectSavedRecord,
  ImportReadError,
  isFiniteNumber,
  listOf,
  numberOr,
  type SavedRecord,
} from '../../saved-values.ts'
import { convertFrameClip, type FrameClipShape } from '../frames/frame-clip.ts'
import { isPictureKind, type MediaSize } from '../frames/measure-frame-media.ts'
import type { ClipSource } from './clip-source.ts'

export type MeasuredFrame = { shape: FrameClipShape; source: MediaSize }

/** `width` and `height` are those of the cropped source in pixels, before the clip's scale. */
export type SizedStyle = SavedRecord & MediaSize

export type ClipGeometry = { style: SizedStyle; reading: ClipTransformReading }

/**
 * Sound has no box, so a neutral one lets it pass through the same reading as a picture.
 */
const AUDIO_STYLE = { width: 1, height: 1, scale: [1, 1], position: [0, 0] }
const VECTOR_LENGTHS = { crop: 4, zoom: 2, cropOffset: 2, cornerRadius: 4 }

/**
 * The measured sizes can include those of plain clips, so having one does not make a clip a frame;
 * the caller has to know that.
 */
export function measuredFrameOf({ state, id, clip }: ClipSource): MeasuredFrame | undefined {
  const source = state.frameSizes?.get(id)
  return source && { source, shape: convertFrameClip(clip, source.width, source.height) }
}

/** Nothing for a picture whose size is neither saved nor measured. */
export function readClipGeometry(
  source: ClipSource,
  frame?: MeasuredFrame,
): ClipGeometry | undefined {
  const { id, clip, path, report, note } = source
  const saved = clip.type === 'audio' ? AUDIO_STYLE : expectSavedRecord(clip.style, 'clip style')
  // The frame's style goes in before sizing, so the size test sees the window and not the saved
  // box.
  const style = sizedStyleOf(source, frame ? frameStyleOf(saved, frame) : saved)
  if (!style) return undefined

  const reading = readClipTransform(style, clip)
  reading.findings.forEach(reporterBelow(report, path, { clipId: id }))
  if (![style.scale, style.position].every((pair) => listOf(pair).length === 2)) {
    throw new ImportReadError('Missing saved clip position/scale')
  }
  const statefulTrack = findStatefulRadiusTrack(clip, style)
  if (statefulTrack !== undefined) {
    note(
      'stateful-radius-space',
      `.propertyAnimator.tracks[${statefulTrack}]`,
      'Pinned SDK skips a radius setter at an authored value equal to the saved relative radii, but seeking a changed authored value then returning invokes the absolute-space setter; native retains deterministic fresh saved-state evaluation',
    )
  }
  return { style, reading }
}

/** The style of a plain clip that shows the frame's window of the source at the frame's size. */
function frameStyleOf(saved: SavedRecord, { shape, source }: MeasuredFrame): SavedRecord {
  const { left, top, right, bottom } = shape.crop
  // For a square window of a 1920 by 1080 source, 0.21875 is cropped on either side and 1080
  // pixels remain. With a frame 300 wide and a saved scale of 2 the scale becomes 600 / 1080, so
  // the clip is drawn 600 wide.
  const width = source.width * (1 - left - right)
  const height = source.height * (1 - top - bottom)
  const [scaleX, scaleY] = listOf(saved.scale)
  // The crop alone describes the window, so any saved zoom and offset are replaced by neutral
  // values.
  return {
    ...saved,
    width,
    height,
    crop: [left * source.width, top * source.height, right * source.width, bottom * source.height],
    scale: [
      (numberOr(scaleX, 1) * shape.width) / width,
      (numberOr(scaleY, 1) * shape.height) / height,
    ],
    zoom: [1, 1],
    cropOffset: [0, 0],
  }
}

/**
 * Optional vectors may be missing or null, but one that is present needs the right length and
 * finite numbers. Sizes lose their sign here, so mirroring has to come from the scale.
 */
function checkedStyleOf(style: SavedRecord): SizedStyle {
  for (const [field, length] of Object.entries(VECTOR_LENGTHS)) {
    const vector = style[field]
    if (vector === undefined || vector === null) continue
    if (!Array.isArray(vector) || vector.length !== length || !vector.every(isFiniteNumber)) {
      throw new ImportReadError(`Invalid saved ${field}`)
    }
  }
  return {
    ...style,
    width: Math.abs(expectSavedNumber(style.width, 'clip width')),
    height: Math.abs(expectSavedNumber(style.height, 'clip height')),
  }
}

/** Nothing for a picture whose size is neither saved nor measured. */
export function sizedStyleOf(
  { state, id, clip, note }: ClipSource,
  saved: SavedRecord,
): SizedStyle | undefined {
  const style = checkedStyleOf(saved)
  // A zero size matters for pictures only; other types keep it.
  if (!isPictureKind(clip.type) || (style.width > 0 && style.height > 0)) return style
  const size = state.frameSizes?.get(id)
  if (size) {
    // The cast holds because a crop that is present has been checked to be four finite numbers.
    const savedCrop = (style.crop ?? [0, 0, 0, 0]) as [number, number, number, number]
    const crop = clampCropToMedia(savedCrop, size.width, size.height)
    const [left, top, right, bottom] = crop
    // Measured sizes are those of the whole media, while a style's size is what the crop leaves:
    // 320 by 180 with 80 cut at the left gives 240 by 180.
    return { ...style, crop, width: size.width - left - right, height: size.height - top - bottom }
  }
  // A clip scaled to nothing shows nothing at any size, so it is kept without a note.
  if (listOf(style.scale).includes(0)) return style
  // Where media were measured, the measuring has already told why this one has no size.
  if (!state.frameSizes) {
    const message =
      'Saved size is zero; main measures the media on load and its size is not available; clip omitted'
    note('media-size-unavailable', '', message)
  }
  return undefined
}

const ROUNDING_TOLERANCE = 1e-6

/** A saved value worked out to be the least allowed may fall a hair short, which would cost the clip. */
export function settled(value: number, least: number): number {
  // With a least value of 1, a zoom of 1 - 1e-12 becomes 1, while 0.5 is returned unchanged for
  // others to refuse.
  return value < least && value > least - ROUNDING_TOLERANCE ? least : value
}

type Framing = { crop?: Crop; zoom?: Zoom; cornerRadius?: CornerRadii }

/** The crop, zoom and corners of a reading, without those that change nothing. */
export function framingOf(
  { cropPixels, crop, savedZoom, pan, zoom }: ClipTransformReading,
  cornerRadius: CornerRadii,
  isZoomKeyed = false,
): Framing {
  // A pan counts as zooming even at factor 1. A keyed zoom also needs the field, since the
  // keyframes animate it.
  const isZoomed = savedZoom.some((factor) => factor !== 1) || pan.some((offset) => offset !== 0)
  // The crop is tested in pixels before settling, so one of -1e-12 still yields a crop, with 0 at
  // that side.
  return {
    ...(cropPixels.some((pixels) => pixels !== 0) && {
      crop: {
        left: settled(crop.left, 0),
        top: settled(crop.top, 0),
        right: settled(crop.right, 0),
        bottom: settled(crop.bottom, 0),
      },
    }),
    ...((isZoomed || isZoomKeyed) && { zoom: { ...zoom, factor: settled(zoom.factor, 1) } }),
    ...(cornerRadius.some((radius) => radius !== 0) && { cornerRadius }),
  }
}
