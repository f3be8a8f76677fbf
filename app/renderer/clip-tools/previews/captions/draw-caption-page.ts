/*
 * Draws the active caption page on a canvas: words are measured into boxes, cut into lines,
 * stacked around the transform's centre and handed to `drawCaptionWord`. It works in design
 * pixels, so the caller has to scale the context first. Measuring changes the context's font,
 * which is why each box carries its own. Animations follow from `time`, which must run on the same
 * clock as the words' start times.
 */
import { type ActiveCaptionPage, chunkList } from '../../words/index.ts'
import { applyTextTransform, measureSpacedText } from '../canvas-text.ts'
import { canvasFontOf } from './caption-fonts.ts'
import { type Pop, popInCurve } from './caption-motion.ts'
import type { CaptionPreviewStyle } from './caption-style-preview.ts'
import type { CaptionStyleRecord } from './caption-style-record.ts'
import { drawCaptionWord, type Wave, type WordBox } from './draw-caption-word.ts'

/** Of the frame's width. */
const CAPTION_MAX_LINE_WIDTH = 0.92
const CAPTION_DEFAULT_FONT_SIZE = 60
const CAPTION_DEFAULT_LINE_HEIGHT = 1.2
/** A line height above this is in pixels, not a factor. */
const CAPTION_ABSOLUTE_LINE_HEIGHT = 4
/**
 * One full cycle of the wave spans this many font sizes along the line.
 */
const WAVE_LENGTH_FONT_SIZES = 10

/** The captions' centre as shares of the frame, and their size. */
export type CaptionTransform = { x: number; y: number; scale: number }

export const DEFAULT_CAPTION_TRANSFORM: CaptionTransform = { x: 0.5, y: 0.85, scale: 1 }

export function drawCaptionPage(
  context: CanvasRenderingContext2D,
  active: ActiveCaptionPage,
  record: CaptionStyleRecord,
  model: CaptionPreviewStyle,
  time: number,
  transform: CaptionTransform,
): void {
  const scale = (record.scale ?? 1) * transform.scale
  const { size, pitch, space } = baseMetricsOf(context, record, scale)
  const lines = chunkList(wordBoxesOf(context, active, record, model, scale), model.wordsPerLine)
  // Dividing by the zoom gives the frame in drawing units: a canvas 270 wide at zoom 0.25 is 1080
  // wide here.
  const { a: zoomX, d: zoomY } = context.getTransform()
  const frameWidth = context.canvas.width / zoomX
  const centreX = frameWidth * transform.x
  // The block of lines is centred on the transform's y: two lines of pitch 72 around 1632 start at
  // 1560 and have their middles at 1596 and 1668.
  const top = (context.canvas.height / zoomY) * transform.y - (lines.length * pitch) / 2

  for (const [index, line] of lines.entries()) {
    // Starting at minus one space takes off the one after the last word: three words of 100 with
    // spaces of 20 make 340.
    const width = line.reduce((sum, box) => sum + box.width + space, -space)
    const y = top + pitch * (index + 0.5)
    let x = centreX - width / 2
    // The clock starts with the page's first word, while the origin is each line's own left edge,
    // so all lines wave in step.
    const wave: Wave | null =
      model.loopAnimation === 'wave'
        ? {
            elapsed: time - active.page[0]!.start,
            period: model.loopAnimationDuration,
            amplitude: model.loopAnimationAmplitude * scale,
            length: WAVE_LENGTH_FONT_SIZES * size,
            originX: x,
          }
        : null
    context.save()
    // Only the line being spoken pops, timed from its first word rather than the active one.
    if (model.pageAnimation === 'pop' && line.some((box) => box.isActive)) {
      scaleAbout(
        context,
        centreX,
        y,
        popInCurve(time - line[0]!.start, model.lineAnimationDuration),
      )
    }
    // A line may fill 0.92 * 1080 = 993.6, so one twice that wide is halved about its centre.
    // Narrower lines are never enlarged, and the lower bound of 1 avoids dividing by zero.
    const shrink = Math.min(1, (frameWidth * CAPTION_MAX_LINE_WIDTH) / Math.max(width, 1))
    scaleAbout(context, centreX, y, { scale: shrink, alpha: 1 })
    for (const box of line) {
      // Each word gets its own saved state, so its pop scales and fades neither the next word nor
      // the rest of the line.
      context.save()
      if (box.isActive && model.wordAnimation === 'pop') {
        const pop = popInCurve(time - box.start, model.wordAnimationDuration)
        scaleAbout(context, x + box.width / 2, y, pop)
      }
      // A hidden word still moves x on, so the words already shown stay in place when it appears.
      if (!box.isHidden) drawCaptionWord(context, box, x, y, record, wave)
      context.restore()
      x += box.width + space
    }
    context.restore()
  }
}

/**
 * Scales around a fixed point and adds to what is already set, so a word's pop combines with that
 * of its line. It leaves the context changed; callers save and restore around it. With x 540 and
 * scale 0.5 the shift is 270, and 540 * 0.5 + 270 is 540 again.
 */
function scaleAbout(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  { scale, alpha }: Pop,
) {
  context.globalAlpha *= alpha
  context.transform(scale, 0, 0, scale, x * (1 - scale), y * (1 - scale))
}

function baseMetricsOf(
  context: CanvasRenderingContext2D,
  { baseStyle = {} }: CaptionStyleRecord,
  scale: number,
) {
  const { lineHeight = 0, wordSpacing = 0 } = baseStyle
  const size = (baseStyle.fontSize || CAPTION_DEFAULT_FONT_SIZE) * scale
  const factor = lineHeight > 0 ? lineHeight : CAPTION_DEFAULT_LINE_HEIGHT
  // Has to be set before the space is measured below, as the width depends on the font.
  context.font = canvasFontOf(baseStyle, size, baseStyle.fontFamily)
  // At scale 1 and size 60, a line height of 1.5 gives a pitch of 90, while 72 is taken as 72
  // pixels. `size` already holds the scale, so only the pixel case multiplies by it.
  return {
    size,
    pitch: lineHeight > CAPTION_ABSOLUTE_LINE_HEIGHT ? lineHeight * scale : size * factor,
    space: context.measureText(' ').width * (1 + wordSpacing),
  }
}

function wordBoxesOf(
  context: CanvasRenderingContext2D,
  { page, activeWordIndex }: ActiveCaptionPage,
  { baseStyle, activeLineStyle, activeWordStyle }: CaptionStyleRecord,
  { wordsPerLine, revealsWords, revealsLines }: CaptionPreviewStyle,
  scale: number,
): WordBox[] {
  // Lines are counted with the same `wordsPerLine` that later cuts the boxes into lines; the two
  // must agree for the right line to be styled.
  const activeLine = Math.floor(activeWordIndex / wordsPerLine)
  return page.map((word, index) => {
    const line = Math.floor(index / wordsPerLine)
    const isActive = index === activeWordIndex
    // Later spreads win: the active word's style over the active line's, and that over the base.
    const style = {
      ...baseStyle,
      ...(line === activeLine && activeLineStyle),
      ...(isActive && activeWordStyle),
    }
    const size = (style.fontSize || CAPTION_DEFAULT_FONT_SIZE) * scale
    // Changed before measuring, since capitals are wider. The case comes from the base style
    // alone.
    const text = applyTextTransform(word.text, baseStyle?.textTransform)
    const font = canvasFontOf(style, size, style.fontFamily)
    context.font = font
    const width = measureSpacedText(context, text, style.letterSpacing ?? 0, size)
    const isHidden =
      (revealsWords && index > activeWordIndex) || (revealsLines && line > activeLine)
    return { text, start: word.start, style, font, size, width, isActive, isHidden }
  })
}
