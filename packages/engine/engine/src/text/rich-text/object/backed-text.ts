import { type IDestroyOptions, Rectangle, Sprite, Texture } from '../../../scene-graph/index.ts'
import {
  type BackgroundDrawRequest,
  CanvasTextureCache,
  centreOf,
  padRect,
  PictureTextBackgroundGraphics,
  type Point,
  type Rect,
  unionOfRects,
} from '../../backgrounds/index.ts'
import type { EffectExtents } from '../layout/effect-extents.ts'
import { type OpacityStopsTextStyle, wrapWidthOf } from '../style/rich-text-style.ts'
import { piecesOf, type TextPiece } from '../units/text-piece.ts'
import type { TextUnit, UnitGroup } from '../units/text-unit.ts'
import { glyphBoxIn } from '../units/unit-boxes.ts'
import { type AnchoredFragments, type FragmentAnchor, fragmentsOf } from './background-fragments.ts'
import { mapRect, renderBoundsOf } from './text-bounds.ts'

/** What lies around the glyphs of a text: its backgrounds and the bounds that hold them. */
export abstract class BackedText extends Sprite {
  /** The units that animations move; in word mode the words are pieces and there are no chars. */
  chars: TextPiece[] = []
  words: TextUnit[] = []
  lines: UnitGroup[] = []

  protected background?: PictureTextBackgroundGraphics
  protected fragmentAnchors: FragmentAnchor[] = []
  protected renderBounds?: Rect
  private fills?: CanvasTextureCache
  private renderPadding?: Point

  constructor() {
    super(Texture.EMPTY)
    this.anchor.set(0.5)
  }

  abstract get style(): OpacityStopsTextStyle
  protected abstract effectExtents(): EffectExtents

  /** The gradients of boxes behind words and lines. */
  get backgroundFills(): CanvasTextureCache {
    return (this.fills ??= new CanvasTextureCache())
  }

  getRenderBounds(): Rectangle {
    const { x, y, width, height } = (this.renderBounds ??= renderBoundsOf(
      this.getLocalBounds(),
      this.style,
      this.effectExtents().glowRadiusPx,
      this.backgroundFragments().fragments,
    ))
    return new Rectangle(x, y, width, height)
  }

  /** A wrapped text reports its whole wrap box. */
  override getBounds(skipUpdate?: boolean, rect?: Rectangle): Rectangle {
    if (wrapWidthOf(this.style) === Infinity) return super.getBounds(skipUpdate, rect)
    return this.worldBoundsOf(this.getRenderBounds(), skipUpdate, rect)
  }

  override updateTransform(): void {
    super.updateTransform()
    const padding = this.renderPadding
    if (!padding) return
    const area = padRect(this.getRenderBounds(), [padding.y, padding.x, padding.y, padding.x])
    this.filterArea = mapRect(area, this.worldTransform, this.filterArea ?? new Rectangle())
  }

  /** Room around the render bounds for filters. */
  setRenderPadding(padding?: Point): void {
    this.renderPadding = padding
    if (!padding) Object.assign(this, { filterArea: null })
  }

  /** Hides or shows the glyphs; the backgrounds stay. */
  setTextRenderable(renderable: boolean): void {
    const views: unknown[] = [this.background?.view, this.background?.frontView]
    for (const child of this.children) if (!views.includes(child)) child.renderable = renderable
  }

  /**
   * Poses the backgrounds and moves those of lines, words and runs after their glyphs. The layers
   * carry their poses already evaluated, so the time itself changes nothing here.
   */
  setBackgroundTime(_elapsed?: number, _duration?: number): void {
    if (!this.background) return
    for (const { key, glyphs, centre } of this.fragmentAnchors) {
      const box = glyphs.some((glyph) => glyph.destroyed) ? undefined : this.glyphsBox(glyphs)
      if (!box) continue
      const { x, y } = centreOf(box)
      this.background.offsetFragment(key, [x - centre[0], y - centre[1]])
    }
    this.background.animate()
  }

  /** Draws every background anew. */
  applyBackgroundColor(): void {
    const { background: spec, backgroundColor: color, backgroundOpacity: opacity } = this.style
    const { fontSize, borderRadiusPx } = this.style.resolve()
    const { fragments, anchors } = this.backgroundFragments()
    this.fragmentAnchors = anchors
    if (!this.background && !spec?.length && !color && fragments.length === 0) return
    this.drawBackground({
      textBounds: this.getLocalBounds(),
      fontSizePx: fontSize,
      spec,
      legacy: color ? { color, opacity, radiusPx: borderRadiusPx } : null,
      fragments,
    })
  }

  override destroy(options?: IDestroyOptions | boolean): void {
    if (this.destroyed) return
    this.background?.destroy()
    this.fills?.destroy()
    this.background = this.fills = this.renderBounds = undefined
    this.fragmentAnchors = []
    this.setRenderPadding(undefined)
    super.destroy(options)
  }

  protected drawBackground(request: BackgroundDrawRequest): void {
    this.background ??= new PictureTextBackgroundGraphics(() => this.applyBackgroundColor())
    this.renderBounds = undefined
    this.addChildAt(this.background.view, 0)
    this.addChild(this.background.frontView)
    this.background.draw(request)
  }

  protected backgroundFragments(lineIndexes?: readonly number[]): AnchoredFragments {
    const lines = this.lines
      .filter((_, index) => lineIndexes?.includes(index) ?? true)
      .map((line) => ({ line, glyphs: this.showingGlyphs(line) }))
    return fragmentsOf(lines, this.style.background ?? [], (glyphs) => this.glyphsBox(glyphs))
  }

  protected showingGlyphs(unit: TextUnit): TextPiece[] {
    return piecesOf(unit).filter((glyph) => glyph.visible && glyph.renderable && glyph.alpha > 0)
  }

  protected glyphsBox(glyphs: readonly TextPiece[]): Rect | undefined {
    return unionOfRects(glyphs.map((glyph) => glyphBoxIn(this, glyph)))
  }

  protected worldBoundsOf(local: Rect, skipUpdate = false, out = new Rectangle()): Rectangle {
    // Asking for a global point brings the transforms of this object and its ancestors up to date.
    if (!skipUpdate) this.toGlobal(this.pivot)
    return mapRect(local, this.worldTransform, out)
  }
}
