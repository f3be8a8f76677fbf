/*
 * Lays out a text with one piece for each word, all from a single resolved run; runs in the
 * request are not read. Paragraphs are cut into tokens, broken into rows and aligned with the
 * line-flow helpers that the grapheme layout also uses, which keeps the breaks of both alike.
 */
import { isWhiteSpace, transformCase } from '../metrics/graphemes.ts'
import { textWidthOf } from '../metrics/text-metrics.ts'
import { wrapWidthOf } from '../style/rich-text-style.ts'
import { TextPiece } from '../units/text-piece.ts'
import { UnitGroup } from '../units/text-unit.ts'
import type { RichTextLayout, RichTextLayoutRequest } from './layout-rich-text.ts'
import {
  alignOffset,
  blockWidthOf,
  breakLines,
  penAfter,
  withoutTrailingSpace,
} from './line-flow.ts'
import { resolveRunStyle, type RunMetrics } from './run-metrics.ts'

/** Builds a fresh tree of lines with one piece for each word, all in the block's style. */
export function layoutWords(request: RichTextLayoutRequest): RichTextLayout {
  const { style } = request
  const run = resolveRunStyle(style, {}, request)
  // The resolved style has its letter spacing set to 0 for glyphs that are placed one by one. A
  // word is painted whole, so the spacing goes back in, in pixels.
  const wordStyle = run.renderStyle.with({ letterSpacing: run.letterSpacingPx })
  const wrapWidth = wrapWidthOf(style)
  // Splitting an empty string would give one empty paragraph, and so a line where there should be
  // none.
  const paragraphs = request.text
    ? transformCase(request.text, style.textTransform).split('\n')
    : []
  const rows = paragraphs.flatMap((paragraph) => breakLines(tokensOf(paragraph, run), wrapWidth))
  // A word's width includes the spacing after its last letter, which must not shift the alignment:
  // tokens of 53, 10 and 33 with a spacing of 3 align as 93.
  const widths = rows.map((row) => penAfter(withoutTrailingSpace(row)) - run.letterSpacingPx)
  const blockWidth = blockWidthOf(widths, wrapWidth)

  const words: TextPiece[] = []
  const lines = rows.map((row, index) => {
    const line = new UnitGroup()
    line.y = index * run.linePitch
    let pen = alignOffset(style.align, widths[index]!, blockWidth)
    for (const { isWord, text, width } of row) {
      if (isWord) {
        const word = line.addChild(new TextPiece(text, wordStyle))
        word.x = pen
        word.metricWidth = width - run.letterSpacingPx
        word.metricHeight = run.metricHeight
        word.baseTint = run.baseTint
        word.tint = run.tint
        words.push(word)
      }
      pen += width
    }
    return line
  })
  const { linePitch, baselineFromMetricTop: firstLineBaseline } = run
  return {
    chars: [],
    words,
    lines,
    layoutHeight: lines.length * linePitch,
    linePitch,
    firstLineBaseline,
  }
}

function tokensOf(paragraph: string, { renderStyle, letterSpacingPx, spaceAdvance }: RunMetrics) {
  return (paragraph.match(/\s+|\S+/g) ?? []).map((text) => {
    const isWord = !isWhiteSpace(text)
    const width = isWord
      ? textWidthOf(text, renderStyle, letterSpacingPx) + letterSpacingPx
      : text.length * spaceAdvance
    return { isWord, text, width }
  })
}
