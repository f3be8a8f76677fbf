import type { CentreBox, CornerBox } from '@kavrix/editor-document'

import {
  type Compositor,
  type PictureTexture,
  requestPicture,
  type Size,
} from '../../compositor/index.ts'
import { type Placement, type PlannedClip, visiblePartOf } from '../plans/index.ts'
import type { PictureSource, VisualSource } from '../sources/index.ts'
import { placeTextRaster } from './draw-text.ts'
import { affordableUnits, type FrameDrawing, wholePixels } from './surface.ts'

export const WHOLE: CornerBox = { x: 0, y: 0, width: 1, height: 1 }

/** How one placement shows its source, before anything is done to the picture. */
export type PlacedPicture = {
  /** Where the picture stands before the pose scales it, in units. */
  box: CentreBox
  /** The part of the texture that fills the box. */
  visible: CornerBox
  /** The pixels that the source has inside its crop. */
  cropped: Size
  /** The texture's scale relative to the source. */
  step: number
  /** A text was drawn into its texture, and so lies in it with its top row last. */
  isText: boolean
  request(): PictureTexture
}

export const wholeSizeOf = ({ width, height, window = WHOLE }: PictureSource): Size => ({
  width: width / window.width,
  height: height / window.height,
})

const insideWindow = (part: CornerBox, window: CornerBox): CornerBox => ({
  x: (part.x - window.x) / window.width,
  y: (part.y - window.y) / window.height,
  width: part.width / window.width,
  height: part.height / window.height,
})

export function placePicture(
  drawing: FrameDrawing,
  item: PlannedClip,
  placement: Placement,
  source: VisualSource,
): PlacedPicture {
  if (source.kind === 'text') {
    const { handle, box } = placeTextRaster(drawing, item, source)
    const request = (): PictureTexture => ({ handle, owned: false })
    return { box, visible: WHOLE, cropped: handle, step: drawing.textScale, isText: true, request }
  }
  const { view, transform, pose, framing } = placement
  const picture = source.cells?.[view - 1] ?? source
  const whole = wholeSizeOf(picture)
  const { left = 0, top = 0, right = 0, bottom = 0 } = framing.crop ?? {}
  const part = visiblePartOf(placement, item.fit, whole) ?? WHOLE
  return {
    box: { x: pose.x, y: pose.y, width: transform.width, height: transform.height },
    visible: insideWindow(part, picture.window ?? WHOLE),
    cropped: {
      width: wholePixels(whole.width * (1 - left - right)),
      height: wholePixels(whole.height * (1 - top - bottom)),
    },
    step: picture.step,
    isText: false,
    request: () => requestPicture(drawing.compositor, picture),
  }
}

export const isFiltered = ({ effects, tables }: PlannedClip): boolean =>
  effects.length > 0 || tables.length > 0

/** The part of what is drawn that fills the box: around a letter, the whole source is drawn. */
export const shownPartOf = ({ mask }: PlannedClip, { visible }: PlacedPicture): Size =>
  mask?.shape === 'glyph' ? visible : WHOLE

/** The pixels that tables and effects work on, and how many of them make a unit. */
export type WorkArea = { pixels: Size; padding: number; units: number }

/** Effects run at the source's own resolution, so that they look alike at any size. */
export function effectAreaOf(
  compositor: Compositor,
  item: PlannedClip,
  picture: PlacedPicture,
): WorkArea {
  const { cropped, step } = picture
  const shown = shownPartOf(item, picture)
  const length = Math.max(cropped.width / shown.width, cropped.height / shown.height) / step
  const units = affordableUnits(compositor, length + 2 * item.padding, step)
  const pixels = {
    width: wholePixels((cropped.width / step) * units),
    height: wholePixels((cropped.height / step) * units),
  }
  return { pixels, padding: Math.ceil(item.padding * units), units }
}

/** How many times the box a picture covers: with its effects' padding, or a whole letter's room. */
export function reachOf(compositor: Compositor, item: PlannedClip, picture: PlacedPicture): Size {
  if (!isFiltered(item)) {
    const { width, height } = shownPartOf(item, picture)
    return { width: 1 / width, height: 1 / height }
  }
  const { pixels, padding } = effectAreaOf(compositor, item, picture)
  return { width: 1 + (2 * padding) / pixels.width, height: 1 + (2 * padding) / pixels.height }
}
