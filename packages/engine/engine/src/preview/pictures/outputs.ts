/*
 * Binds picture ids to output canvases and puts composed images on them. `attachPictureOutput`
 * stamps a picture with the pass number, and that stamp is how a second draw of the same id or
 * output within one pass is noticed. Presents wait in `runtime.presents` until `presentQueued`
 * plays them out on the shared graphics canvas. `latestImage` owns a pooled texture, so a picture
 * has to give it back when it is dropped.
 */
import { drawQuad, releaseTexture } from '../../compositor/index.ts'
import type { Size } from '../../compositor/index.ts'
import { drawTrace } from '../runtime/index.ts'
import type {
  PictureOutput,
  PictureRequest,
  PreviewPass,
  PreviewPicture,
  PreviewRuntime,
  QueuedPresent,
  ShownImage,
} from '../runtime/index.ts'

/**
 * The field is cleared first, so the picture no longer points at a texture that is back in the
 * pool.
 */
export const releaseLatestImage = (picture: PreviewPicture): void => {
  const image = picture.latestImage
  picture.latestImage = undefined
  if (image) releaseTexture(image.visual.texturePool, image.texture)
}

export const forgetPicture = (runtime: PreviewRuntime, picture: PreviewPicture): void => {
  picture.context.transferFromImageBitmap(null)
  releaseLatestImage(picture)
  runtime.pictures.delete(picture.id)
}

const contextOf = (output: PictureOutput): ImageBitmapRenderingContext => {
  const context = output.getContext('bitmaprenderer') as ImageBitmapRenderingContext | null
  if (context) return context
  throw new Error(
    'A picture output needs a canvas without another context (it takes a bitmaprenderer context)',
  )
}

const evictOtherPicture = (
  runtime: PreviewRuntime,
  pass: PreviewPass,
  output: PictureOutput,
  id: string,
): void => {
  // An output belongs to one picture. A holder from an earlier pass makes way; one already drawn
  // in this pass is a conflict and throws. Deleting from a Map while iterating over it is allowed.
  for (const other of runtime.pictures.values()) {
    if (other.output !== output) continue
    if (other.lastDrawnPassNumber === pass.number) {
      throw new Error(`Pictures ${other.id} and ${id} were drawn on one output in one pass`)
    }
    releaseLatestImage(other)
    runtime.pictures.delete(other.id)
  }
}

export const attachPictureOutput = (
  runtime: PreviewRuntime,
  pass: PreviewPass,
  output: PictureOutput,
  { id, size }: PictureRequest,
): PreviewPicture => {
  // Written as a negation so that NaN is rejected too.
  if (!(size.width > 0 && size.height > 0)) throw new Error(`Picture ${id} size must be positive`)
  const known = runtime.pictures.get(id)
  if (known?.output !== output) evictOtherPicture(runtime, pass, output, id)
  if (known?.lastDrawnPassNumber === pass.number) {
    throw new Error(`Picture ${id} was drawn twice in one pass`)
  }
  // A new picture, or one that skipped a pass, counts as a changed intent: last drawn in pass 6
  // and now in pass 8 raises the generation, 7 then 8 does not.
  if (known?.lastDrawnPassNumber !== pass.number - 1) runtime.intentGeneration += 1
  const picture: PreviewPicture = known ?? {
    id,
    output,
    context: contextOf(output),
    errors: new Map(),
    lastDrawnPassNumber: -1,
    stallReported: false,
  }
  // The new context is taken before the old output is blanked, so a failure leaves the picture
  // where it was. `shown` is reset because the new canvas does not hold that image yet.
  if (picture.output !== output) {
    const context = contextOf(output)
    picture.context.transferFromImageBitmap(null)
    Object.assign(picture, { output, context, shown: undefined })
  }
  picture.lastDrawnPassNumber = pass.number
  runtime.pictures.set(id, picture)
  return picture
}

/**
 * At least one pixel a side: a width of 100 at scale 0.001 rounds to 0 and becomes 1.
 */
export const scaledSize = ({ width, height }: Size, scale: number): Size => ({
  width: Math.max(1, Math.round(width * scale)),
  height: Math.max(1, Math.round(height * scale)),
})

export const isShown = ({ shown }: PreviewPicture, image: ShownImage, size: Size): boolean =>
  shown?.image === image && shown.width === size.width && shown.height === size.height

/** Outputs hold no GPU context: each is handed a bitmap of the one canvas that has it. */
export const present = (
  { canvas, visual }: NonNullable<PreviewRuntime['graphics']>,
  { picture, image, width, height, isTemporary }: QueuedPresent,
): void => {
  const startedAt = performance.now()
  const { output } = picture
  // Assigning a canvas size clears the canvas even when the value is the same.
  if (output.width !== width) output.width = width
  if (output.height !== height) output.height = height
  const size = { outputWidth: width, outputHeight: height }
  drawQuad(visual, image.texture, { ...size, blend: false, flipY: true })
  // The transfer takes the pixels out of the shared canvas, so it has to come before the next
  // present draws there.
  picture.context.transferFromImageBitmap(canvas.transferToImageBitmap())
  picture.shown = { image, width, height }
  if (isTemporary) releaseTexture(visual.texturePool, image.texture)
  drawTrace.PRESENT({
    picture: picture.id,
    targetTicks: image.compositionTimeTicks,
    presentMs: performance.now() - startedAt,
  })
}

/** In the order that resizes the canvas least often. */
export const presentQueued = (runtime: PreviewRuntime): void => {
  const { graphics } = runtime
  // The queue is emptied even without graphics, so no old present stays behind.
  const presents = runtime.presents.splice(0)
  if (!graphics) return
  const { canvas } = graphics
  // Sizes equal to the current canvas go first, the rest in groups. With a 640x360 canvas, a queue
  // of 1280x720, 640x360, 1280x720 needs one resize instead of three.
  const rank = ({ width, height }: Size) =>
    Number(width !== canvas.width || height !== canvas.height)
  presents.sort((a, b) => rank(a) - rank(b) || a.width - b.width || a.height - b.height)
  for (const queued of presents) present(graphics, queued)
}
