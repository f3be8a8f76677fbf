import { type LayoutFraming, layoutTemplateById, stackedShots } from './geometry/index.ts'

/** A source picture with its size in pixels. */
export type LayoutFrame = { image: CanvasImageSource; width: number; height: number }

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Enlarging a picture so many times smaller blurs it, at no cost. */
const BLUR_REDUCTION = 40

function drawFrameCover(context: Context, frame: LayoutFrame): void {
  const { width, height } = context.canvas
  const scale = Math.max(width / frame.width, height / frame.height)
  const across = width / scale
  const down = height / scale
  const left = (frame.width - across) / 2
  const top = (frame.height - down) / 2
  context.drawImage(frame.image, left, top, across, down, 0, 0, width, height)
}

function drawBlurredCover(context: Context, frame: LayoutFrame): void {
  const { width, height } = context.canvas
  const scratch = new OffscreenCanvas(
    Math.ceil(width / BLUR_REDUCTION),
    Math.ceil(height / BLUR_REDUCTION),
  ).getContext('2d')
  if (!scratch) return
  drawFrameCover(scratch, frame)
  context.imageSmoothingQuality = 'high'
  context.drawImage(scratch.canvas, 0, 0, width, height)
}

/** What a layout makes of one source frame, over the whole canvas. */
export function drawLayoutBackground(
  context: Context,
  frame: LayoutFrame,
  framing?: LayoutFraming | null,
): void {
  const { width, height } = context.canvas
  if (!(Math.min(width, height, frame.width, frame.height) > 0)) return
  const template = layoutTemplateById(framing?.layoutId)
  if (template?.backgroundBlur) drawBlurredCover(context, frame)
  else drawFrameCover(context, frame)
  if (!framing || !template) return

  for (const { id, destination } of stackedShots(template, framing.splits)) {
    const region = framing.regions[id]
    if (!region) continue
    context.drawImage(
      frame.image,
      region.x * frame.width,
      region.y * frame.height,
      region.width * frame.width,
      region.height * frame.height,
      destination.x * width,
      destination.y * height,
      destination.width * width,
      destination.height * height,
    )
  }
}
