/*
 * Paints one scene onto a canvas and keeps no state between calls. drawFrame fills the background,
 * then looks up the layout's margin: with a margin it paints one source inside it, without one it
 * paints both sources at their placements, the lower first. Each source goes through drawSource,
 * which rounds the corners, shows a screen whole and mirrors and crops a webcam.
 */
import { fillPresetGradient, GRADIENT_PRESETS } from '../../../design-system/index.ts'
import {
  fitAspectInside,
  type PixelRect,
  type Placements,
  type RecorderLayout,
  type Size,
  type SourceName,
  toPixelRect,
  wholeOf,
} from '../geometry/index.ts'

export type RecorderBackground =
  | { type: 'color'; value: string }
  | { type: 'gradient'; index: number }
  | { type: 'image'; url: string }

export const NO_BACKGROUND = { type: 'color', value: '#000000' } as const

/** Fractions of the shorter side. */
const CORNER_FRACTION = 0.02
/**
 * This table also tells the kinds of layout apart: one without an entry here counts as having two
 * sources. A margin of 0 is an entry, so test against undefined and not for falsiness.
 */
const SOLO_MARGINS: Partial<Record<RecorderLayout, number>> = {
  full: 0,
  solo_full: 0,
  solo_sm: 0.04,
  solo_lg: 0.12,
}

export type Scene = {
  layout: RecorderLayout
  swapped: boolean
  background: RecorderBackground
  backgroundPicture: HTMLImageElement | undefined
  placements: Placements
  /** Those that are switched on. */
  sources: Partial<Record<SourceName, HTMLVideoElement>>
}

export const isTwoSourceLayout = (layout: RecorderLayout) => SOLO_MARGINS[layout] === undefined

/** The lower one first. */
export const stackingOf = (swapped: boolean): SourceName[] =>
  swapped ? ['webcam', 'screen'] : ['screen', 'webcam']

export const videoSizeOf = (video: HTMLVideoElement): Size => ({
  width: video.videoWidth,
  height: video.videoHeight,
})

function drawCover(
  context: CanvasRenderingContext2D,
  picture: CanvasImageSource,
  size: Size,
  box: PixelRect,
) {
  // The box's shape is fitted into the picture, not the other way round, which gives the part to
  // cut out. A 1920×1080 picture for a square box yields a 1080×1080 crop.
  const crop = fitAspectInside(wholeOf(size), { width: box.wPx, height: box.hPx })
  context.drawImage(
    picture,
    crop.xPx,
    crop.yPx,
    crop.wPx,
    crop.hPx,
    box.xPx,
    box.yPx,
    box.wPx,
    box.hPx,
  )
}

function fillBackground(
  context: CanvasRenderingContext2D,
  { background, backgroundPicture }: Scene,
): void {
  const { width, height } = context.canvas
  const preset = background.type === 'gradient' && GRADIENT_PRESETS[background.index]
  if (preset) return fillPresetGradient(context, preset, width, height)
  // Black lies under an image until it has loaded, and also stands in for a gradient index that
  // has no preset.
  context.fillStyle = background.type === 'color' ? background.value : '#000'
  context.fillRect(0, 0, width, height)
  if (!backgroundPicture) return
  const size = { width: backgroundPicture.naturalWidth, height: backgroundPicture.naturalHeight }
  drawCover(context, backgroundPicture, size, wholeOf(context.canvas))
}

function drawSource(
  context: CanvasRenderingContext2D,
  name: SourceName,
  video: HTMLVideoElement | undefined,
  box: PixelRect,
  radius: number,
): void {
  // Without a decoded frame there is nothing to draw, and the background shows in its place.
  if (!video || video.readyState < video.HAVE_CURRENT_DATA) return
  // Clip and mirroring must end with this source, or the next one would be cut and flipped too.
  context.save()
  if (radius > 0) {
    context.beginPath()
    context.roundRect(box.xPx, box.yPx, box.wPx, box.hPx, radius)
    context.clip()
  }
  if (name === 'screen') {
    const { xPx, yPx, wPx, hPx } = fitAspectInside(box, videoSizeOf(video))
    context.drawImage(video, xPx, yPx, wPx, hPx)
  } else {
    // Mirrors about the middle of the box: x becomes 2 * xPx + wPx - x. For a box from 100 to 400
    // that is 500 - x, so its edges change places and it covers the same area.
    context.transform(-1, 0, 0, 1, 2 * box.xPx + box.wPx, 0)
    drawCover(context, video, videoSizeOf(video), box)
  }
  context.restore()
}

export function drawFrame(context: CanvasRenderingContext2D, scene: Scene): void {
  const { canvas } = context
  const { sources } = scene
  // Set for each frame, because resizing the canvas puts it back to its default.
  context.imageSmoothingQuality = 'high'
  fillBackground(context, scene)
  const stacking = stackingOf(scene.swapped)
  const margin = SOLO_MARGINS[scene.layout]
  if (margin === undefined) {
    for (const name of stacking) {
      const box = toPixelRect(scene.placements[name], canvas)
      drawSource(context, name, sources[name], box, Math.min(box.wPx, box.hPx) * CORNER_FRACTION)
    }
    return
  }
  // The first source in stacking order that is on: the screen before the webcam, or the reverse
  // when swapped. With neither on, the frame is background only.
  const main = stacking.find((name) => sources[name])
  if (!main) return
  const shorterSide = Math.min(canvas.width, canvas.height)
  // On a 1920×1080 canvas, solo_sm gives a margin of 43 pixels and a radius of 22. Without a
  // margin the picture fills the canvas and keeps square corners.
  const radius = margin > 0 ? Math.round(shorterSide * CORNER_FRACTION) : 0
  drawSource(
    context,
    main,
    sources[main],
    wholeOf(canvas, Math.round(shorterSide * margin)),
    radius,
  )
}
