/*
 * Strengthens a shadow or a glow by laying copies of a piece's texture over one another as its
 * children. A strength becomes a number of passes, of which the piece is the first and the last
 * may be fainter.
 */
import { Sprite } from '../../../scene-graph/index.ts'
import { GLOW_BLEND_MODES } from '../../backgrounds/index.ts'
import type { RichTextStyleOptions } from '../style/rich-text-style.ts'
import type { TextPiece } from './text-piece.ts'

const MAX_SHADOW_PASSES = 20

/** Shows the canvas of its piece once more, which makes a shadow or a glow stronger. */
class PassCopy extends Sprite {
  constructor(piece: TextPiece, alpha: number) {
    super(piece.texture)
    this.anchor.copyFrom(piece.anchor)
    this.blendMode = piece.blendMode
    this.alpha = alpha
  }
}

export function shadowStrengthOf(
  piece: TextPiece,
  block: RichTextStyleOptions,
): number | undefined {
  return piece.style.dropShadowStrength ?? block.dropShadowStrength
}

export function stackShadowPasses(piece: TextPiece, strength = 1): void {
  const bounded = piece.style.dropShadow ? Math.min(strength, MAX_SHADOW_PASSES) : 1
  // A strength of 2.5 gives three passes, so two copies with alphas 1 and 0.5. A whole number
  // leaves no remainder, and its last pass is full.
  const alphas = copyAlphasOf(Math.ceil(bounded), bounded % 1 || 1)
  const copies = piece.children.filter((child) => child instanceof PassCopy)
  // An unchanged stack is kept, which makes repeated calls cheap.
  if (
    copies.length === alphas.length &&
    copies.every((copy, index) => copy.alpha === alphas[index])
  )
    return
  for (const copy of copies) copy.destroy()
  alphas.forEach((alpha, index) => piece.addChildAt(new PassCopy(piece, alpha), index))
}

export function stackGlowPasses(piece: TextPiece): void {
  if (!piece.glowPlan) return
  const { blend, passes, tailAlpha } = piece.glowPlan
  piece.blendMode = GLOW_BLEND_MODES[blend]
  // Children inherit this alpha, so with copies present it must be 1, or the tail would fade every
  // pass.
  piece.alpha = piece.glowAlpha = passes > 1 ? 1 : tailAlpha
  for (const alpha of copyAlphasOf(passes, tailAlpha)) piece.addChild(new PassCopy(piece, alpha))
}

/** The piece itself is the first pass. */
function copyAlphasOf(passes: number, tailAlpha: number): number[] {
  return Array.from({ length: Math.max(0, passes - 1) }, (_, copy) =>
    copy === passes - 2 ? tailAlpha : 1,
  )
}
