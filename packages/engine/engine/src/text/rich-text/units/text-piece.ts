import {
  BaseTexture,
  Container,
  type DisplayObject,
  type IDestroyOptions,
  type Rectangle,
  Sprite,
  Text,
  Texture,
} from '../../../scene-graph/index.ts'
import type { BackgroundLayer } from '../../backgrounds/index.ts'
import { measureText } from '../metrics/text-metrics.ts'
import { WHITE_TINT } from '../style/fill-tint.ts'
import type { GlowPlan } from '../style/glow-plan.ts'
import {
  asOpacityStopsStyle,
  type OpacityStopsTextStyle,
  type RichTextStyleOptions,
} from '../style/rich-text-style.ts'
import { paintText } from './paint-text.ts'
import type { RestPose } from './rest-pose.ts'

/** A caption word drawn grapheme by grapheme; a column holds one piece for each layer. */
export type GlyphColumnLayer = { text: string; columns: TextPiece[][] }

/** Canvases of destroyed pieces, emptied: making one costs more than sizing it. */
const spareCanvases: HTMLCanvasElement[] = []

/**
 * A grapheme or a word on a canvas of its own. Only `updateText` paints: transforms and bounds come
 * from measurements, so a glyph whose raster is cached never touches its canvas.
 */
export class TextPiece extends Text {
  /** The box that the piece takes in its line, without stroke, shadow and padding. */
  metricWidth?: number
  metricHeight?: number
  /** The colour of a fill that is shown through the tint. */
  baseTint?: number
  /** The backgrounds of its run, where they are not the block's. */
  ownBackground?: readonly BackgroundLayer[]
  /** Its twins on the layers above and below. */
  layers?: readonly [stroke: TextPiece, fill: TextPiece]
  glowTwin?: TextPiece
  /** Position and grapheme right after the split. */
  origX?: number
  origY?: number
  origChar?: string
  restPose?: RestPose
  /** How far it was moved because a shadow widens its canvas on one side only. */
  shadowComp = 0
  glowPlan?: GlowPlan
  glowAlpha = 1
  glyphLayer?: GlyphColumnLayer

  constructor(text: string, style: RichTextStyleOptions) {
    super(text, asOpacityStopsStyle(style), spareCanvases.pop() ?? document.createElement('canvas'))
    // The library's global caches would keep every piece alive that is dropped undestroyed.
    BaseTexture.removeFromCache(this.texture.baseTexture)
    Texture.removeFromCache(this.texture)
  }

  override get style(): OpacityStopsTextStyle {
    return super.style as OpacityStopsTextStyle
  }

  override set style(style: RichTextStyleOptions) {
    super.style = asOpacityStopsStyle(style)
  }

  override get tint(): Sprite['tint'] {
    return super.tint
  }

  /** An emoji brings its own colours: tinted, it would be a dark shape. */
  override set tint(colour: Sprite['tint']) {
    super.tint = /^\p{RGI_Emoji}+$/v.test(this.text) ? WHITE_TINT : colour
  }

  /** The size that the canvas has once it is painted, known without painting it. */
  canvasSize(): { width: number; height: number } {
    const { width, height } = measureText(this.text || ' ', this.style)
    const side = (length: number) =>
      Math.ceil((Math.max(1, length) + 2 * this.style.padding) * this.resolution)
    return { width: side(width), height: side(height) }
  }

  /** Shows another text on this piece and on all its twins. */
  showText(text: string): void {
    if (this.text === text) return
    for (const piece of [this, ...(this.layers ?? []), this.glowTwin]) if (piece) piece.text = text
  }

  override updateText(respectDirty: boolean): void {
    if (respectDirty && this.isPainted()) return
    const { width, height } = this.canvasSize()
    this.canvas.width = width
    this.canvas.height = height
    paintText(this.context as CanvasRenderingContext2D, this.text, this.style, this.resolution)
    this.texture.baseTexture.setRealSize(width, height, this.resolution)
    this.fitTexture()
    this.localStyleID = this.style.styleID
    this.dirty = false
  }

  override updateTransform(): void {
    Sprite.prototype.updateTransform.call(this)
  }

  override getBounds(skipUpdate?: boolean, rect?: Rectangle): Rectangle {
    return Sprite.prototype.getBounds.call(this, skipUpdate, rect)
  }

  override getLocalBounds(rect?: Rectangle): Rectangle {
    if (!this.isPainted()) this.fitTexture()
    return Sprite.prototype.getLocalBounds.call(this, rect)
  }

  override destroy(options?: IDestroyOptions | boolean): void {
    if (this.destroyed) return
    const canvas = this.canvas as HTMLCanvasElement
    super.destroy(options)
    if (typeof options === 'object' && (options.texture === false || options.baseTexture === false))
      return
    canvas.width = canvas.height = 0
    spareCanvases.push(canvas)
  }

  override calculateBounds(): void {
    if (!this.isPainted()) this.fitTexture()
    super.calculateBounds()
  }

  private isPainted(): boolean {
    return !this.dirty && this.localStyleID === this.style.styleID
  }

  private fitTexture(): void {
    const { texture, resolution } = this
    const { padding } = this.style
    const { width, height } = this.canvasSize()
    texture.trim.x = texture.trim.y = -padding
    texture.trim.width = texture.frame.width = width / resolution
    texture.trim.height = texture.frame.height = height / resolution
    texture.orig.width = width / resolution - 2 * padding
    texture.orig.height = height / resolution - 2 * padding
    texture.updateUvs()
  }
}

/** The piece itself, or all pieces below a container. */
export function piecesOf(node: DisplayObject): TextPiece[] {
  if (node instanceof TextPiece) return [node]
  return node instanceof Container ? node.children.flatMap(piecesOf) : []
}
