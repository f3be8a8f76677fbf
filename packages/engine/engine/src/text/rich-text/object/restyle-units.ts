/*
 * Changes the look of units that are already laid out, and takes the changes back without
 * splitting the text again. A style change reaches each glyph together with its stroke and fill
 * twins, while boxes are Graphics slipped in behind the glyphs. A reset finds the boxes by that
 * class and uses the recorded origX and origY to undo shifts.
 */
import { Graphics } from '../../../scene-graph/index.ts'
import {
  backgroundFillId,
  beginBackgroundFill,
  type CanvasTextureCache,
  padRect,
} from '../../backgrounds/index.ts'
import type { RichTextStyle, RichTextStyleOptions } from '../style/rich-text-style.ts'
import { shadowStrengthOf, stackShadowPasses } from '../units/stacked-passes.ts'
import { piecesOf, TextPiece } from '../units/text-piece.ts'
import { type TextUnit, type UnitLayer, unitsOf } from '../units/text-unit.ts'
import { canvasPaddingOf, metricBoxOf } from '../units/unit-boxes.ts'
import { FILL_LAYER_VALUES, STROKE_LAYER_VALUES } from './text-layers.ts'

/** Of the values only the stroke is turned into pixels. */
export function restyleUnits(
  units: readonly TextUnit[],
  values: RichTextStyleOptions,
  block: RichTextStyle,
): void {
  // A stroke of 3 at a render scale of 2 becomes 6. The block's own stroke is scaled too when the
  // values name none.
  const strokeThickness = (values.strokeThickness ?? block.strokeThickness) * block.renderScale
  for (const piece of units.flatMap(piecesOf)) {
    restyle(piece, block, (style) => style.with({ ...values, strokeThickness }))
  }
}

/** Gives every glyph one style again, takes boxes and bars away and undoes every respacing. */
export function resetUnits(back: UnitLayer, glyphStyle: RichTextStyle, block: RichTextStyle): void {
  // Each piece gets its own clone, because restyle afterwards writes a padding that depends on the
  // piece.
  for (const piece of back.words.flatMap(piecesOf)) restyle(piece, block, () => glyphStyle.clone())
  for (const unit of unitsOf(back)) {
    for (const box of unit.children.filter((child) => child instanceof Graphics)) box.destroy()
  }
  for (const line of back.lines) line.y = line.origY ?? line.y
  for (const unit of [...back.words, ...back.chars]) unit.x = unit.origX ?? unit.x
}

export function boxUnits(
  units: readonly TextUnit[],
  values: RichTextStyleOptions,
  scale: number,
  fills: CanvasTextureCache,
): void {
  const { backgroundColor: color, backgroundGradient: gradient } = values
  if (!color && !gradient) return
  const [top, right, bottom, left] = values.boxPadding ?? [0, 0, 0, 0]
  for (const unit of units) {
    const isPiece = unit instanceof TextPiece
    // The box of a piece becomes its sibling, so a piece without a parent has no place for one.
    if (isPiece && !unit.parent) continue
    const around = isPiece ? metricBoxOf(unit) : unit.getLocalBounds()
    const rect = padRect(around, [top * scale, right * scale, bottom * scale, left * scale])
    const box = new Graphics()
    beginBackgroundFill(
      box,
      { color, gradient },
      rect,
      fills,
      backgroundFillId(isPiece ? 'word' : 'container', rect),
    )
    box
      .drawRoundedRect(rect.x, rect.y, rect.width, rect.height, (values.borderRadius ?? 0) * scale)
      .endFill()
    box.alpha = values.backgroundOpacity ?? 1
    // Inserting at the index of the piece pushes the piece up by one, which leaves the box
    // directly behind it.
    if (isPiece) unit.parent.addChildAt(box, unit.parent.getChildIndex(unit))
    else unit.addChildAt(box, 0)
  }
}

function restyle(
  piece: TextPiece,
  block: RichTextStyle,
  change: (style: RichTextStyle) => RichTextStyle,
): void {
  const [stroke, fill] = piece.layers ?? []
  piece.style = change(piece.style)
  // The fixed values of a layer go last, so that a changed fill or stroke cannot override them in
  // the twins.
  if (stroke) stroke.style = change(stroke.style).with(STROKE_LAYER_VALUES)
  if (fill) fill.style = change(fill.style).with(FILL_LAYER_VALUES)
  // A wider shadow or a slant needs more room than the style before.
  const padding = Math.max(piece.style.padding, canvasPaddingOf(piece))
  for (const { style } of [piece, ...(piece.layers ?? [])]) style.padding = padding
  // Comes last, since the passes depend on the shadow strength of the new style.
  if (piece.layers) stackShadowPasses(piece, shadowStrengthOf(piece, block))
}
