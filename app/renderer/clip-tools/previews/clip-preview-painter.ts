/*
 * Paints a small preview of a clip frame: the picture laid out by its framing, with the captions
 * of that moment on top. Creating a painter fixes its options and groups the words into pages
 * once; the function it returns is then called for each picture. New words or another style
 * therefore need a new painter.
 */
import { drawLayoutBackground, type LayoutFrame, type LayoutFraming } from '../layouts/index.ts'
import { captionPageAt, captionPages, type SpokenWord } from '../words/index.ts'
import { captionStylePreview } from './captions/caption-style-preview.ts'
import { CAPTION_DESIGN_WIDTH, type CaptionStyleRecord } from './captions/caption-style-record.ts'
import {
  type CaptionTransform,
  DEFAULT_CAPTION_TRANSFORM,
  drawCaptionPage,
} from './captions/draw-caption-page.ts'

/**
 * A quarter of the captions' design width, in a frame of 9 to 16.
 */
export const PREVIEW_WIDTH = 270
export const PREVIEW_HEIGHT = 480

type PreviewCaptions = { words: readonly SpokenWord[]; styleData: CaptionStyleRecord }

export type ClipPreviewOptions = {
  framing: LayoutFraming | null
  /** By source time; holds over `framing`. */
  framingAt?: ((sourceSecs: number) => LayoutFraming | null) | null
  captions: PreviewCaptions | null
  captionTransform?: CaptionTransform
}

/** Draws a picture of the source as the clip shows it, without the engine. */
export function createClipPreviewPainter(
  context: CanvasRenderingContext2D,
  {
    framing,
    framingAt,
    captions,
    captionTransform = DEFAULT_CAPTION_TRANSFORM,
  }: ClipPreviewOptions,
) {
  const paintCaptions = captions && createCaptionPainter(context, captions, captionTransform)
  return (picture: LayoutFrame & { timestamp?: number }, sourceSecs: number): void => {
    // The size is in canvas pixels, so this clears everything only while the context has no
    // transform of its own.
    context.clearRect(0, 0, context.canvas.width, context.canvas.height)
    // The framing follows the picture's own timestamp where it has one, while captions follow the
    // time asked for. A null from `framingAt` is passed on and does not fall back to `framing`.
    const shown = framingAt ? framingAt(picture.timestamp ?? sourceSecs) : framing
    drawLayoutBackground(context, picture, shown)
    paintCaptions?.(sourceSecs)
  }
}

function createCaptionPainter(
  context: CanvasRenderingContext2D,
  { words, styleData }: PreviewCaptions,
  transform: CaptionTransform,
) {
  const model = captionStylePreview(styleData)
  const pages = captionPages(words, { maxWords: model.wordsPerPage, maxGapSecs: model.maxGapSecs })
  return (sourceSecs: number): void => {
    const active = captionPageAt(pages, sourceSecs)
    // Between pages nothing is drawn over the picture.
    if (!active) return
    // On a canvas 270 wide this is 0.25, which lets the captions be drawn in design pixels.
    const zoom = context.canvas.width / CAPTION_DESIGN_WIDTH
    // Without the save and restore the zoom would pile up from one picture to the next.
    context.save()
    context.scale(zoom, zoom)
    drawCaptionPage(context, active, styleData, model, sourceSecs, transform)
    context.restore()
  }
}
