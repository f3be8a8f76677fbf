/*
 * Measures a text into lines of positioned glyphs before any display object is made. Line breaks
 * cut it into paragraphs, whose graphemes keep the run found at their source offset; stretches of
 * white space and of other graphemes become tokens, which breakLines shares out among lines. Each
 * line then takes its height and baseline from the runs on it.
 */
import { isLineBreak, isWhiteSpace, segmentGraphemes, transformCase } from '../metrics/graphemes.ts'
import { graphemeAdvances } from '../metrics/text-metrics.ts'
import { type RichTextStyle, wrapWidthOf } from '../style/rich-text-style.ts'
import {
  breakLines,
  type FlowToken,
  penAfter,
  stretchesOf,
  withoutTrailingSpace,
} from './line-flow.ts'
import type { RunMetrics } from './run-metrics.ts'

type Grapheme = { text: string; run: RunMetrics }
/** An empty paragraph still needs a height: it takes that of the line break before it. */
type Paragraph = { graphemes: Grapheme[]; fallbackRun: RunMetrics }

/** Positions count from the start of the word. */
export type LayoutToken = FlowToken & {
  graphemes: Grapheme[]
  glyphs: (Grapheme & { x: number; advance: number })[]
  fragments: { run: RunMetrics; startX: number; endX: number }[]
}

export type LayoutLine = {
  tokens: LayoutToken[]
  /**
   * Leaves out trailing white space and the letter spacing after the last glyph.
   */
  alignWidth: number
  baseline: number
  pitch: number
  fontHeight: number
}

export function measureLines(
  text: string,
  style: RichTextStyle,
  runAt: (offset: number) => RunMetrics,
): LayoutLine[] {
  const wrapWidth = wrapWidthOf(style)
  return paragraphsOf(text, style.textTransform, runAt).flatMap(({ graphemes, fallbackRun }) => {
    const tokens = stretchesOf(graphemes, (grapheme) => isWhiteSpace(grapheme.text)).map(
      (stretch) => (isWhiteSpace(stretch[0].text) ? spaceToken(stretch) : wordToken(stretch)),
    )
    return breakLines(tokens, wrapWidth).map((line) =>
      lineOf(line, fallbackRun, wrapWidth < Infinity),
    )
  })
}

/** Case changes grapheme by grapheme, so the runs keep their offsets where "ß" becomes "SS". */
function paragraphsOf(
  text: string,
  textTransform: string,
  runAt: (offset: number) => RunMetrics,
): Paragraph[] {
  const graphemes = segmentGraphemes(text)
  const paragraphs: Paragraph[] = [{ graphemes: [], fallbackRun: runAt(0) }]
  let offset = 0
  for (const grapheme of graphemes) {
    if (isLineBreak(grapheme)) {
      // Takes the run of the break's last code unit, so for "\r\n" at offset 4 it is the run at 5.
      paragraphs.push({ graphemes: [], fallbackRun: runAt(offset + grapheme.length - 1) })
    } else {
      paragraphs
        .at(-1)!
        .graphemes.push({ text: transformCase(grapheme, textTransform), run: runAt(offset) })
    }
    offset += grapheme.length
  }
  // Text made of breaks alone loses its last paragraph: an empty text gives none and "\n" gives
  // one, while "a\n" keeps its empty second one.
  return graphemes.every(isLineBreak) ? paragraphs.slice(0, -1) : paragraphs
}

function spaceToken(graphemes: Grapheme[]): LayoutToken {
  const width = graphemes.reduce((sum, { run }) => sum + run.spaceAdvance, 0)
  return { isWord: false, width, graphemes, glyphs: [], fragments: [] }
}

function wordToken(graphemes: Grapheme[]): LayoutToken {
  const token: LayoutToken = { isWord: true, width: 0, graphemes, glyphs: [], fragments: [] }
  // Graphemes of one run are measured together, so that kerning between them can count; the next
  // run starts afresh where this one ends.
  for (const stretch of stretchesOf(graphemes, ({ run }) => run)) {
    const { run } = stretch[0]
    const startX = token.width
    graphemeAdvances(textsOf(stretch), run.renderStyle).forEach(({ left, advance }, index) => {
      token.glyphs.push({
        ...stretch[index]!,
        x: startX + left + index * run.letterSpacingPx,
        advance,
      })
    })
    const last = token.glyphs.at(-1)!
    token.fragments.push({ run, startX, endX: last.x + last.advance })
    // The spacing after the last glyph belongs to the width, so whatever follows starts beyond it.
    // The fragment ends before it, which keeps a decoration bar from running past the letter.
    token.width = last.x + last.advance + run.letterSpacingPx
  }
  return token
}

function lineOf(tokens: LayoutToken[], fallbackRun: RunMetrics, wraps: boolean): LayoutLine {
  const shown = withoutTrailingSpace(tokens)
  // Trailing white space adds to the line's height only when wrapping is off. A line left with no
  // graphemes uses the fallback run, as Math.max over an empty list would give -Infinity.
  const sizing = (wraps ? shown : tokens).flatMap((token) => token.graphemes)
  const runs = sizing.length > 0 ? [...new Set(sizing.map(({ run }) => run))] : [fallbackRun]
  const lastRun = shown.at(-1)?.graphemes.at(-1)?.run
  return {
    tokens,
    alignWidth: penAfter(shown) - (lastRun?.letterSpacingPx ?? 0),
    baseline: Math.max(...runs.map((run) => run.baselineFromMetricTop)),
    pitch: Math.max(...runs.map((run) => run.linePitch)),
    fontHeight: Math.max(...runs.map((run) => run.font.fontSize)),
  }
}

function textsOf(graphemes: readonly Grapheme[]): string[] {
  return graphemes.map(({ text }) => text)
}
