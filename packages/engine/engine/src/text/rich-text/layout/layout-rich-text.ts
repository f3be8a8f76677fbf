/*
 * Turns a text with styled runs into a tree of line groups, word groups and grapheme pieces. The
 * runs are resolved to metrics first, measureLines then breaks the text and places each glyph
 * within its word, and the last pass builds the tree while a pen moves along the line. White space
 * moves the pen but gets no piece.
 */
import { type RichTextStyle, wrapWidthOf } from '../style/rich-text-style.ts'
import type { StyleRun } from '../style/style-runs.ts'
import { DecorationBar } from '../units/decoration-bar.ts'
import { piecesOf, TextPiece } from '../units/text-piece.ts'
import { UnitGroup, type UnitLayer } from '../units/text-unit.ts'
import { alignOffset, blockWidthOf } from './line-flow.ts'
import { type LayoutToken, measureLines } from './measure-lines.ts'
import { resolveRunStyle, type RunMetrics, type RunSettings } from './run-metrics.ts'

export type RichTextLayoutRequest = RunSettings & {
  text: string
  style: RichTextStyle
  /** Without any, the block's style holds for the whole text. */
  runs?: readonly StyleRun[]
  drawDecorations?: boolean
}

export type RichTextLayout = UnitLayer & {
  layoutHeight: number
  linePitch: number
  firstLineBaseline: number
}

/** Builds a fresh tree of lines, words and one piece for each grapheme, anchored top left. */
export function layoutRichText(request: RichTextLayoutRequest): RichTextLayout {
  const { text, style, drawDecorations = true } = request
  const runs = request.runs?.length ? request.runs : [{ start: 0, end: text.length, style: {} }]
  const metrics = runs.map((run) => resolveRunStyle(style, run.style, request))
  const runAt = (offset: number) =>
    metrics.at(runs.findIndex(({ start, end }) => offset >= start && offset < end))!
  const measured = measureLines(text, style, runAt)
  const blockWidth = blockWidthOf(
    measured.map((line) => line.alignWidth),
    wrapWidthOf(style),
  )

  // A text without lines takes its pitch and baseline from the first run, so both are still set.
  const layout: RichTextLayout = {
    chars: [],
    words: [],
    lines: [],
    layoutHeight: 0,
    linePitch:
      measured.reduce((most, line) => Math.max(most, line.pitch), 0) || metrics[0]!.linePitch,
    firstLineBaseline: measured[0]?.baseline ?? metrics[0]!.baselineFromMetricTop,
  }
  let top = 0
  for (const { tokens, alignWidth, baseline, pitch, fontHeight } of measured) {
    const line = new UnitGroup()
    line.y = top
    let pen = alignOffset(style.align, alignWidth, blockWidth)
    for (const token of tokens) {
      if (token.isWord) {
        const word = line.addChild(new UnitGroup())
        word.x = pen
        for (const glyph of token.glyphs) layout.chars.push(word.addChild(pieceOf(glyph, baseline)))
        if (drawDecorations) decorate(word, token, baseline)
        layout.words.push(word)
      }
      pen += token.width
    }
    layout.lines.push(line)
    // Overwritten by each line, so the last one counts with its font height and not its pitch: two
    // lines of pitch 60 and font height 40 give 100.
    layout.layoutHeight = top + fontHeight
    top += pitch
  }
  return layout
}

function pieceOf(
  { text, run, x, advance }: LayoutToken['glyphs'][number],
  baseline: number,
): TextPiece {
  const piece = new TextPiece(text, run.renderStyle)
  // Puts runs of different sizes on one baseline: with the line's at 80 and the run's own at 50,
  // the piece starts at 30.
  piece.position.set(x, baseline - run.baselineFromMetricTop)
  piece.metricWidth = advance
  piece.metricHeight = run.metricHeight
  piece.ownBackground = run.ownBackground
  piece.baseTint = run.baseTint
  piece.tint = run.tint
  return piece
}

function decorate(word: UnitGroup, token: LayoutToken, baseline: number): void {
  // Needs the word's glyphs to be added already, in token order, since the filter below pairs
  // piece and glyph by index.
  const pieces = piecesOf(word)
  for (const { run, startX, endX } of token.fragments) {
    if (run.renderStyle.textDecoration === 'none' || endX <= startX) continue
    const thickness = Math.max(1, run.fontSizePx / 16)
    word
      .addChild(new DecorationBar(pieces.filter((_, index) => token.glyphs[index]!.run === run)))
      .beginFill(run.decorationColor)
      .drawRect(startX, baseline + barTopOf(run, thickness), endX - startX, thickness)
      .endFill()
  }
}

/** From the baseline. */
function barTopOf({ renderStyle, font }: RunMetrics, thickness: number): number {
  // Negative is above the baseline: an ascent of 40 and a thickness of 4 give -14, so the bar's
  // middle lies at -12.
  if (renderStyle.textDecoration === 'line-through') return -font.ascent * 0.3 - thickness / 2
  return renderStyle.textDecoration === 'overline' ? -font.ascent - thickness : font.descent * 0.45
}
