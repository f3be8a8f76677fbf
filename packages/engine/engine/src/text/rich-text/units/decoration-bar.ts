import { Graphics } from '../../../scene-graph/index.ts'
import type { TextPiece } from './text-piece.ts'

/** A line under, through or over some glyphs of a word. */
export class DecorationBar extends Graphics {
  private readonly glyphs: readonly TextPiece[]

  constructor(glyphs: readonly TextPiece[]) {
    super()
    this.glyphs = glyphs
  }

  /** Fades with its glyphs, or it would stand there alone before an entry by character. */
  override updateTransform(): void {
    this.alpha = this.glyphs.reduce((sum, { alpha }) => sum + alpha, 0) / this.glyphs.length
    super.updateTransform()
  }
}
