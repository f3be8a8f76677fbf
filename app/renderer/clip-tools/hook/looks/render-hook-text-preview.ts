import { textBoxLook, type TextDefinition, type TextStyle } from '@kavrix/editor-document'

import { wrapCanvasWords } from '../../previews/index.ts'
import {
  type AgentHookText,
  hookHighlightColour,
  hookRotationFor,
  hookTextFor,
  type HookTextLook,
} from '../headline/index.ts'
import { type HeadlineMotion, visibleLineParts } from './headline-motion.ts'

type Context = CanvasRenderingContext2D

const DISPLAY_WIDTH = 1080

const colourOr = (paint: unknown, fallback: string) =>
  typeof paint === 'string' ? paint : fallback

/** A quick picture of a look, centred at a share of the canvas's height; at rest without a motion. */
export function renderHookTextPreview(
  context: Context,
  look: HookTextLook,
  original: AgentHookText | null,
  value: string,
  centreShare: number,
  motion?: HeadlineMotion,
): void {
  const { width, height } = context.canvas
  const text = hookTextFor(look, original, value, context.canvas)
  const { fontStyle = 'normal', fontWeight = '400', fontSize = 0, fontFamily, wrap } = text.style
  const families = [fontFamily ?? []].flat().map((family) => `"${family}"`)
  context.save()
  context.font = `${fontStyle} ${fontWeight} ${fontSize}px ${[...families, 'sans-serif'].join(', ')}`
  context.textBaseline = 'middle'
  context.translate(width / 2, height * centreShare)
  if (motion) moveBy(context, motion, width / (original?.displayWidth ?? DISPLAY_WIDTH))
  context.rotate(hookRotationFor(look, original))
  const { renderScale = 1 } = text.style
  context.scale(renderScale, renderScale)

  const lines = wrapHookPreviewLines(context, casedValueOf(text), wrap?.width ?? width)
  const lineHeight = fontSize * (text.style.lineHeight ?? 1)
  drawTextBox(context, text.style, lines, lineHeight)
  setInk(context, text.style)
  const pen = { fill: colourOr(text.style.fill, '#FFFFFF'), key: highlightedWordOf(text) }
  const typedCount = Math.round((motion?.shownShare ?? 1) * lines.join('\n').length)
  const parts = visibleLineParts(lines, typedCount)
  for (const [index, line] of lines.entries()) {
    const place = {
      left: -context.measureText(line).width / 2,
      y: (index - (lines.length - 1) / 2) * lineHeight,
    }
    drawTextLine(context, parts[index]!, place, pen)
  }
  context.restore()
}

function moveBy(context: Context, { x, y, scaleX, scaleY, opacity }: HeadlineMotion, zoom: number) {
  context.translate(x * zoom, y * zoom)
  context.scale(scaleX, scaleY)
  context.globalAlpha = Math.max(0, Math.min(1, opacity))
}

function casedValueOf({ value, style: { textTransform } }: TextDefinition): string {
  if (textTransform === 'uppercase') return value.toLocaleUpperCase()
  return textTransform === 'lowercase' ? value.toLocaleLowerCase() : value
}

function highlightedWordOf({ value, runs }: TextDefinition): string {
  const run = runs.find(({ style }) => style.fill === hookHighlightColour)
  return run ? value.slice(run.start, run.end) : ''
}

function wrapHookPreviewLines(context: Context, value: string, wrapWidth: number): string[] {
  const measure = (text: string) => context.measureText(text).width
  return value.split('\n').flatMap((paragraph) => wrapCanvasWords(measure, paragraph, wrapWidth))
}

function drawTextBox(
  context: Context,
  style: TextStyle,
  lines: string[],
  lineHeight: number,
): void {
  const box = textBoxLook(style)
  if (!box || lines.length === 0) return
  const size = style.fontSize ?? 0
  const [top, right, bottom, left] = box.padding ?? [0, 0, 0, 0]
  const width = Math.max(...lines.map((line) => context.measureText(line).width))
  const height = lines.length * lineHeight
  context.fillStyle = colourOr(box.fill, '#FFFFFF')
  const { globalAlpha } = context
  context.globalAlpha *= box.opacity ?? 1
  context.beginPath()
  context.roundRect(
    -width / 2 - left * size,
    -height / 2 - top * size,
    width + (left + right) * size,
    height + (top + bottom) * size,
    (box.radius ?? 0) * size,
  )
  context.fill()
  context.globalAlpha = globalAlpha
}

function setInk(context: Context, { shadow, stroke }: TextStyle): void {
  if (shadow) {
    context.shadowColor = `rgba(0, 0, 0, ${shadow.opacity})`
    context.shadowBlur = shadow.blur
    context.shadowOffsetY = shadow.distance
  }
  context.lineJoin = 'round'
  context.lineWidth = stroke?.width ?? 0
  context.strokeStyle = stroke?.width ? colourOr(stroke.color, 'transparent') : 'transparent'
}

/** Only the key's first occurrence is coloured, as in the clip; the pen then forgets it. */
function drawTextLine(
  context: Context,
  line: string,
  { left, y }: { left: number; y: number },
  pen: { fill: string; key: string },
) {
  context.strokeText(line, left, y)
  const at = pen.key ? line.indexOf(pen.key) : -1
  const pieces = at < 0 ? [line] : [line.slice(0, at), pen.key, line.slice(at + pen.key.length)]
  if (at >= 0) pen.key = ''
  let x = left
  for (const [index, piece] of pieces.entries()) {
    context.fillStyle = index === 1 ? hookHighlightColour : pen.fill
    context.fillText(piece, x, y)
    x += context.measureText(piece).width
  }
}
