/*
 * Moves letters, words and lines apart by adding growing offsets to their current positions.
 * Spacing in a style is a share of the font size, so a step is the difference from the block's
 * value times that size. Shifts add up over repeated calls, so places have to be restored before
 * another spacing replaces the last.
 */
import { type DisplayObject, Graphics } from '../../../scene-graph/index.ts'
import type { RichTextStyle, RichTextStyleOptions } from '../style/rich-text-style.ts'
import { piecesOf, TextPiece } from '../units/text-piece.ts'
import type { TextUnit } from '../units/text-unit.ts'

const ALIGN_SHARE = { left: 0, center: 0.5, justify: 0.5, right: 1 }

/** Shifts units by what the values differ from the block; lines are not aligned again. */
export function respaceUnits(
  words: readonly TextUnit[],
  lines: readonly TextUnit[],
  values: RichTextStyleOptions,
  block: RichTextStyle,
): void {
  const { fontSize } = block.resolve()
  const stepOf = (key: 'letterSpacing' | 'wordSpacing' | 'lineHeight') =>
    ((values[key] ?? block[key]) - block[key]) * fontSize
  for (const word of words) {
    spread(
      word.children.filter((child) => child instanceof TextPiece),
      'x',
      stepOf('letterSpacing'),
    )
  }
  for (const line of lines) {
    // A box behind a word is a child of the line too, but must not take up a step.
    spread(
      line.children.filter((child) => !(child instanceof Graphics)),
      'x',
      stepOf('wordSpacing'),
    )
  }
  spread(lines, 'y', stepOf('lineHeight'))
}

/** Spaces the glyphs of whole lines, which keep their alignment. */
export function spaceLettersUniformly(
  lines: readonly TextUnit[],
  em: number,
  block: RichTextStyle,
): void {
  const step = (em - block.letterSpacing) * block.resolve().fontSize
  if (step === 0) return
  for (const line of lines) {
    const glyphs = piecesOf(line)
    spread(glyphs, 'x', step)
    // Three glyphs at a step of 2 widen the line by 4, so a centred line moves back by 2 and a
    // right-aligned one by 4.
    line.x -= Math.max(0, glyphs.length - 1) * step * ALIGN_SHARE[block.align]
  }
}

function spread(units: readonly DisplayObject[], axis: 'x' | 'y', step: number): void {
  units.forEach((unit, index) => (unit[axis] += index * step))
}
