/*
 * Builds the words of a caption as pieces within line groups, and puts plain boxes and drawn
 * backgrounds behind them. `split` replaces all units with new ones from `layOutCaption` and
 * renews what hangs on them, so words or lines taken before it are stale afterwards. Restyling
 * goes through `restyleWord`, which leaves a word's place and measured box alone. Drawn looks for
 * active units are only queued in `activeLooks`; `refreshBackground` turns the queue into
 * fragments, so it has to run once they are applied.
 */
import { type Container, Graphics, Rectangle } from '../../scene-graph/index.ts'
import {
  backgroundFillId,
  type BackgroundLayer,
  beginBackgroundFill,
  centreOf,
  EMPTY_RECT,
  layerTargetOf,
  padRect,
  type Rect,
} from '../backgrounds/index.ts'
import {
  type AnchoredFragments,
  metricBoundsOf,
  piecesOf,
  RichTextObject,
  type RichTextStyleOptions,
  TextPiece,
  type TextUnit,
} from '../rich-text/index.ts'
import { type ContainerSize, layOutCaption, restyleWord } from './caption-words.ts'
import { debugOverlayOf } from './debug-overlay.ts'

export type CaptionTextOptions = {
  /** One piece for each word, also where a word holds a blank or nothing. */
  lines: readonly (readonly string[])[]
  style: RichTextStyleOptions
  containerSize?: ContainerSize
  /** Draws the words glyph by glyph, for animations by character. */
  charSplit?: boolean
}

/** The layers of one glyph, and where it stands along the caption. */
export type GlyphColumn = { x: number; word: TextPiece; parts: TextPiece[] }

type ActiveLooks = { elements: readonly TextUnit[]; spec: readonly BackgroundLayer[] }

/** One block of caption lines. Active styles and backgrounds last until the next split. */
export class CaptionTextObject extends RichTextObject {
  static DEBUG_OVERLAY = false

  /**
   * `declare` narrows the inherited type without creating a field, so nothing here can overwrite
   * what the base class has stored.
   */
  declare words: TextPiece[]
  glyphColumns: GlyphColumn[] = []

  private readonly options: CaptionTextOptions
  private linePitch = 0
  private activeLooks: ActiveLooks[] = []
  private baseBox?: Graphics

  constructor(options: CaptionTextOptions) {
    // Layout goes by `options.lines`, not by this joined text: `['New York', 'is']` is two words,
    // which the blanks in "New York is" no longer tell.
    super({ text: options.lines.map((words) => words.join(' ')).join('\n'), style: options.style })
    this.options = options
    // Has to follow the assignment of `options`, from which `split` reads its lines and container.
    this.split()
  }

  override get linePitchPx(): number {
    return this.linePitch
  }

  override split(): void {
    const { lines: texts, containerSize, charSplit = false } = this.options
    this.clearUnits()
    // The queued looks point at units that are being replaced.
    this.activeLooks = []
    const { lines, words, linePitch } = layOutCaption(texts, this.style, containerSize, charSplit)
    this.lines = lines
    this.words = words
    this.linePitch = linePitch
    for (const line of lines) this.addChild(line)
    this.setOrigin({ x: 0.5, y: 0.5 }, lines)
    this.recordRestPositions()
    // Read after the origin of the lines is set, since a column's x is worked out from the pivot
    // and position of its line.
    this.glyphColumns = words.flatMap(glyphColumnsOf)
    this.centerPivot()
    // Drawn looks take the place of the plain box.
    this.baseBox = this.style.background?.length
      ? undefined
      : this.addBox(this, this.glyphsBox(words), this.style, 'caption-base')
    // Comes after the base box is made, because a redraw also moves that box back to the bottom.
    this.refreshBackground()
    if (CaptionTextObject.DEBUG_OVERLAY) this.addDebugOverlay()
  }

  /**
   * With a container the bounds are its full size from 0, 0, however little text it holds; without
   * one they are the padded box of the words.
   */
  override getLocalBounds(): Rectangle {
    const { containerSize } = this.options
    const { x, y, width, height } = containerSize
      ? { x: 0, y: 0, ...containerSize }
      : this.paddedTextBox()
    return new Rectangle(x, y, width, height)
  }

  override getBounds(skipUpdate?: boolean, rect?: Rectangle): Rectangle {
    if (!this.options.containerSize) return super.getBounds(skipUpdate, rect)
    return this.worldBoundsOf(this.getLocalBounds(), skipUpdate, rect)
  }

  override resetWordStyleToDefault(): void {
    this.split()
  }

  /** Spacings are in em and move words: they are left to `applyLayoutTo`. */
  override applyTextStyleTo(units: readonly TextUnit[], values: RichTextStyleOptions): void {
    const { strokeThickness } = values
    // The thickness is scaled to the render scale, so 4 at a scale of 2 becomes 8. The `&&` passes
    // an undefined thickness through, where a multiplication would give NaN.
    const painted = {
      ...values,
      strokeThickness: strokeThickness && strokeThickness * this.style.renderScale,
      letterSpacing: undefined,
      lineHeight: undefined,
    }
    for (const word of units.flatMap(piecesOf)) restyleWord(word, painted, this.style)
  }

  override applyLayoutTo(
    words: readonly TextUnit[],
    lines: readonly TextUnit[],
    values: RichTextStyleOptions,
  ): void {
    // The base class gets the lines but no words, because letter spacing is applied to the words
    // below, through `restyleWord`.
    super.applyLayoutTo([], lines, values)
    // Only undefined means "no change". A spacing of 0 goes on, and can so take back a wider one.
    if (values.letterSpacing === undefined) return
    // From em to the unit of the font size: 0.1 em at a size of 40 gives 4.
    const letterSpacing = values.letterSpacing * this.style.resolve().fontSize
    for (const word of words.flatMap(piecesOf)) restyleWord(word, { letterSpacing }, this.style)
  }

  /** Drawn looks appear with the next `refreshBackground`; a plain box appears at once. */
  override applyBackgroundTo(units: readonly TextUnit[], values: RichTextStyleOptions): void {
    if (values.background?.length) {
      this.activeLooks.push({ elements: [...units], spec: values.background })
      return
    }
    // Words take the box of the base class. A line is a group without a canvas of its own, so it
    // gets a box as its lowest child.
    for (const unit of units) {
      if (unit instanceof TextPiece) super.applyBackgroundTo([unit], values)
      else this.addBox(unit, metricBoundsOf(unit), values, 'caption-line')
    }
  }

  override applyBackgroundColor(): void {
    this.refreshBackground()
  }

  refreshBackground(): void {
    const looks = this.style.background ?? []
    // A background that exists is redrawn even with no looks left; returning early would leave the
    // old picture standing.
    if (!this.background && looks.length === 0 && this.activeLooks.length === 0) return
    const { fragments, anchors } = this.withActiveFragments(this.backgroundFragments())
    const spec = looks.filter((layer) => layerTargetOf(layer) === 'block')
    this.fragmentAnchors = anchors
    this.drawBackground({
      textBounds: this.paddedTextBox(),
      fontSizePx: this.style.resolve().fontSize,
      spec: spec.length > 0 ? spec : undefined,
      legacy: null,
      fragments,
    })
    // The caption's own box would hide what is drawn around the active word.
    if (this.baseBox) this.setChildIndex(this.baseBox, 0)
  }

  /**
   * Appends to the arrays it is given. Each fragment gets an anchor with the same key, and since
   * the key holds the running length, no two active ones share it: after three block fragments the
   * first is `active3`, with index 0.
   */
  private withActiveFragments({ fragments, anchors }: AnchoredFragments): AnchoredFragments {
    const firstIndex = fragments.length
    for (const { elements, spec } of this.activeLooks) {
      for (const element of elements) {
        const glyphs = this.showingGlyphs(element)
        const rect = this.glyphsBox(glyphs)
        // An empty word has no area to draw around, and gets neither fragment nor anchor.
        if (!rect || rect.width <= 0 || rect.height <= 0) continue
        const key = `active${fragments.length}`
        const { x, y } = centreOf(rect)
        fragments.push({
          key,
          rect,
          spec,
          index: fragments.length - firstIndex,
          count: elements.length,
        })
        anchors.push({ key, glyphs, centre: [x, y] })
      }
    }
    return { fragments, anchors }
  }

  /** Around the measured words: their canvases are larger, by whatever their effects need. */
  private addBox(
    holder: Container,
    words: Rect | undefined,
    values: RichTextStyleOptions,
    fillId: string,
  ): Graphics | undefined {
    const {
      backgroundColor: color,
      backgroundGradient: gradient,
      boxPadding = [0, 0, 0, 0],
    } = values
    // Undefined also when there is nothing to paint with, so the caller then holds no box to
    // reorder.
    if (!words || (!color && !gradient)) return undefined
    const rect = padRect(words, boxPadding)
    // At index 0 the box lies beneath the glyphs that share its holder.
    const box = holder.addChildAt(new Graphics(), 0)
    beginBackgroundFill(
      box,
      { color, gradient },
      rect,
      this.backgroundFills,
      backgroundFillId(fillId, rect),
    )
    box.drawRoundedRect(rect.x, rect.y, rect.width, rect.height, values.borderRadius ?? 0).endFill()
    box.alpha = values.backgroundOpacity ?? 1
    return box
  }

  private paddedTextBox(): Rect {
    const box = this.glyphsBox(this.words)
    return box ? padRect(box, this.style.resolve().boxPaddingPx) : EMPTY_RECT
  }

  private addDebugOverlay(): void {
    // The empty array makes `flatMap` drop units that have no box.
    const boxesOf = (units: readonly TextUnit[]) =>
      units.flatMap((unit) => this.glyphsBox(piecesOf(unit)) ?? [])
    const { containerSize: container } = this.options
    this.addChild(
      debugOverlayOf({
        container,
        pivot: this.pivot,
        lines: boxesOf(this.lines),
        words: boxesOf(this.words),
      }),
    )
  }
}

/**
 * Adds up the offsets from glyph to caption. For a line at 70 with a pivot of 50, a word at 15 and
 * a glyph at -5, x is 70 - 50 + 15 - 5 = 30. The first layer stands for its whole column, and a
 * word without a glyph layer yields no columns.
 */
function glyphColumnsOf(word: TextPiece): GlyphColumn[] {
  const wordX = word.parent.x - word.parent.pivot.x + word.x
  return (word.glyphLayer?.columns ?? []).map((parts) => ({ x: wordX + parts[0]!.x, word, parts }))
}
