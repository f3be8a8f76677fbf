/*
 * Lays out a text with its style runs and holds the result as child units that can be posed one by
 * one. Setters store their value and usually call split, which clears the old units, picks word or
 * char layout, builds the layers, notes the rest positions and draws the backgrounds. Restyling
 * and respacing work on the units in place; they last until a reset or the next split. Before each
 * transform update the twins in the other layers are brought in line with the back layer.
 */
import { type IDestroyOptions, Rectangle } from '../../../scene-graph/index.ts'
import {
  type BackgroundLayer,
  centreOf,
  type Pair,
  type Point,
  type Rect,
} from '../../backgrounds/index.ts'
import { type EffectExtents, measureEffectExtents } from '../layout/effect-extents.ts'
import { layoutRichText } from '../layout/layout-rich-text.ts'
import { layoutWords } from '../layout/layout-words.ts'
import { resolveRunStyle } from '../layout/run-metrics.ts'
import {
  asOpacityStopsStyle,
  type OpacityStopsTextStyle,
  type RichTextStyleOptions,
} from '../style/rich-text-style.ts'
import {
  type EffectOverrides,
  pickRunStyle,
  styleRecordsEqual,
  type StyleRun,
} from '../style/style-runs.ts'
import { type TextUnit, unitsOf } from '../units/text-unit.ts'
import { setUnitOrigin } from '../units/unit-boxes.ts'
import { BackedText } from './backed-text.ts'
import { respaceUnits, spaceLettersUniformly } from './respace-units.ts'
import { boxUnits, resetUnits, restyleUnits } from './restyle-units.ts'
import { localBoundsOf } from './text-bounds.ts'
import {
  buildLayers,
  glyphsOf,
  handOffTints,
  layerRootsOf,
  spreadGradients,
  stackPasses,
  syncLayers,
  type TextLayers,
} from './text-layers.ts'
import {
  type AnchorGrouping,
  type AnchorResolver,
  anchorResolverOf,
  orbitSince,
} from './unit-anchors.ts'

/**
 * In word mode a word is one piece. It is a request: split falls back to single chars when whole
 * words cannot show the text.
 */
export type TextRenderMode = 'char' | 'word'

export type RichTextObjectOptions = {
  text: string
  style: RichTextStyleOptions
  renderMode?: TextRenderMode
  /** Paints fills white and colours them by their tint, for animations of the colour. */
  neutralFill?: boolean
  styleRuns?: readonly StyleRun[]
}

/**
 * Shares of a unit's box, so that units turn and scale about their middle.
 */
const CENTRE = { x: 0.5, y: 0.5 }

/**
 * A text split into lines, words and graphemes that animations move one by one. Every change of
 * text, style or setting splits it anew and destroys the units of the split before.
 */
export class RichTextObject extends BackedText {
  private content: string
  private blockStyle: OpacityStopsTextStyle
  private runs?: readonly StyleRun[]
  private mode: TextRenderMode
  private isNeutral: boolean
  private fontSizeScale = 1
  /**
   * Undefined leaves the letter spacing to the styles; 0 is an override like any other number.
   */
  private letterSpacingEmOverride?: number
  private effectOverrides?: EffectOverrides
  private layers?: TextLayers
  /**
   * Filled by centerPivot during a split, so it is the box of the units at rest. Later poses do
   * not change it.
   */
  private localBounds?: Rect

  /** A subclass splits in its own constructor, once its fields exist. */
  constructor({
    text,
    style,
    renderMode = 'char',
    neutralFill = false,
    styleRuns,
  }: RichTextObjectOptions) {
    super()
    this.content = text
    this.blockStyle = asOpacityStopsStyle(style)
    this.runs = styleRuns?.length ? styleRuns : undefined
    this.mode = renderMode
    this.isNeutral = neutralFill
    if (new.target === RichTextObject) this.split()
  }

  get text(): string {
    return this.content
  }

  set text(text: string) {
    this.content = text
    this.split()
  }

  get style(): OpacityStopsTextStyle {
    return this.blockStyle
  }

  set style(style: RichTextStyleOptions) {
    this.blockStyle = asOpacityStopsStyle(style)
    this.split()
  }

  get styleRuns(): readonly StyleRun[] | undefined {
    return this.runs
  }

  get renderMode(): TextRenderMode {
    return this.mode
  }

  get neutralFill(): boolean {
    return this.isNeutral
  }

  get linePitchPx(): number {
    return this.layers?.back.linePitch ?? 0
  }

  get firstLineBaselinePx(): number {
    return this.layers?.back.firstLineBaseline ?? 0
  }

  setRenderMode(mode: TextRenderMode): void {
    if (mode === this.mode) return
    this.mode = mode
    this.split()
  }

  setNeutralFill(isNeutral: boolean): void {
    if (isNeutral === this.isNeutral) return
    this.isNeutral = isNeutral
    this.split()
  }

  setStyleRuns(runs?: readonly StyleRun[]): void {
    this.setTextAndRuns(this.content, runs)
  }

  setTextAndRuns(text: string, runs?: readonly StyleRun[]): void {
    this.content = text
    // An empty list counts as no runs, as in the constructor.
    this.runs = runs?.length ? runs : undefined
    // Changing the text or the runs through this method drops the override, while the plain text
    // setter keeps it.
    this.letterSpacingEmOverride = undefined
    this.split()
  }

  setFontSizeScale(scale: number): void {
    // NaN, infinities, zero and negative scales all count as 1.
    const next = Number.isFinite(scale) && scale > 0 ? scale : 1
    if (next === this.fontSizeScale) return
    this.fontSizeScale = next
    this.split()
  }

  setLetterSpacingEmOverride(em?: number): void {
    // NaN and infinities clear the override, just as undefined does.
    const next = Number.isFinite(em) ? em : undefined
    if (next === this.letterSpacingEmOverride) return
    this.letterSpacingEmOverride = next
    this.split()
  }

  /** Adds to the overrides there are; nothing clears them. */
  setEffectOverrides(overrides?: EffectOverrides): void {
    // Undefined drops the overrides as a whole. An object is laid over those in force, so
    // {strokeThickness: 2} leaves an earlier glow override as it was.
    const next = overrides && { ...this.effectOverrides, ...overrides }
    if (styleRecordsEqual(next ?? {}, this.effectOverrides ?? {})) return
    this.effectOverrides = next
    this.split()
  }

  setBackground(layers?: readonly BackgroundLayer[]): void {
    this.blockStyle.background = layers
    // The render bounds take in the background fragments, so the cached ones no longer hold.
    this.renderBounds = undefined
    // Glyphs carry the background of their run from the layout, so a text with such runs is laid
    // out again. Otherwise new drawing is enough.
    if (this.runs?.some((run) => run.style.background)) this.split()
    else this.applyBackgroundColor()
  }

  /**
   * The order matters: units are cleared first, origins are set before rest positions are noted,
   * and backgrounds come last because they are measured from the finished glyphs.
   */
  split(): void {
    this.clearUnits()
    const layout = this.takesWordMode() ? layoutWords : layoutRichText
    const request = {
      text: this.content,
      style: this.blockStyle,
      runs: this.runs,
      ...this.runSettings(),
    }
    // Lets buildLayers lay out the same text with settings of its own, which win over those of the
    // request.
    const layers = buildLayers(
      (settings) => layout({ ...request, ...settings }),
      this.blockStyle,
      this.effectExtents(),
      this.isNeutral,
    )
    const { glow, back, stroke, fill } = layers
    this.layers = layers
    // The units of the back layer are the ones shown to animations; the twins in the other layers
    // follow them.
    this.chars = back.chars
    this.words = back.words
    this.lines = back.lines
    for (const root of layerRootsOf(layers)) this.addChild(root)
    for (const layer of [glow, back, stroke, fill])
      if (layer) this.setOrigin(CENTRE, unitsOf(layer))
    stackPasses(layers, this.blockStyle)
    // Noted only now, so that a reset returns the units to places that fit their new origins.
    this.recordRestPositions()
    // Keeps the letter that a pose may replace by another one.
    for (const char of this.chars) char.origChar = char.text
    spreadGradients(this, glyphsOf(back))
    // Needs this.layers to be set, since the local bounds read the layout height from it.
    this.centerPivot()
    // Adds its views below and above the children there are, so the layer roots must already be in
    // place.
    this.applyBackgroundColor()
  }

  override getLocalBounds(): Rectangle {
    const { x, y, width, height } = (this.localBounds ??= localBoundsOf(
      this.glyphsBox(glyphsOf(this)),
      this.layers?.back.layoutHeight ?? 0,
      this.blockStyle,
      this.effectExtents(),
    ))
    // A new rectangle for each caller keeps changes to it away from the cache.
    return new Rectangle(x, y, width, height)
  }

  override updateTransform(): void {
    // Runs before the transforms are computed, so that the twins show this frame's poses and not
    // those of the frame before.
    if (this.layers) syncLayers(this.layers, this.isNeutral)
    super.updateTransform()
  }

  /** To be called once in a frame, after the animations have tinted the units. */
  captureAnimatedFillTint(): void {
    if (this.isNeutral) handOffTints(this)
  }

  override destroy(options?: IDestroyOptions | boolean): void {
    if (this.destroyed) return
    this.clearUnits()
    super.destroy(options)
  }

  resetWordStyleToDefault(): void {
    // An empty run style gives the plain block style under the current scale and overrides.
    const { renderStyle, letterSpacingPx } = resolveRunStyle(
      this.blockStyle,
      {},
      this.runSettings(),
    )
    // Without chars a word is drawn in one piece, so its letter spacing has to be in the style.
    // Single chars have it in their positions.
    if (this.chars.length === 0) renderStyle.letterSpacing = letterSpacingPx
    resetUnits(this, renderStyle, this.blockStyle)
  }

  applyTextStyleTo(units: readonly TextUnit[], values: RichTextStyleOptions): void {
    restyleUnits(units, values, this.blockStyle)
  }

  /** The timing is for subclasses whose boxes move. */
  applyBackgroundTo(
    units: readonly TextUnit[],
    values: RichTextStyleOptions,
    _timing?: unknown,
  ): void {
    boxUnits(units, values, this.blockStyle.renderScale, this.backgroundFills)
  }

  applyStyleTo(units: readonly TextUnit[], values: RichTextStyleOptions, timing?: unknown): void {
    this.applyTextStyleTo(units, values)
    this.applyBackgroundTo(units, values, timing)
  }

  getLastWord(): TextUnit | undefined {
    return this.words.at(-1)
  }

  applyStyleToLastWord(values: RichTextStyleOptions): void {
    const word = this.getLastWord()
    // An empty text has no last word, and then nothing happens.
    if (word) this.applyStyleTo([word], values)
  }

  applyLayoutTo(
    words: readonly TextUnit[],
    lines: readonly TextUnit[],
    values: RichTextStyleOptions,
  ): void {
    respaceUnits(words, lines, values, this.blockStyle)
  }

  applyUniformLetterSpacing(em: number): void {
    if (this.mode === 'char') spaceLettersUniformly(this.lines, em, this.blockStyle)
  }

  /** Lets what every char has turned and scaled so far do so about the point of its group. */
  applyAnchorGrouping(grouping: AnchorGrouping, nudge?: Pair): void {
    // Asks for the chosen mode, so a text set to word is left alone even when its split has fallen
    // back to chars.
    if (this.mode !== 'char') return
    const resolve = this.createAnchorResolver()
    for (const char of this.chars) {
      const point = resolve(char, grouping, nudge)
      // Starting from the identity matrix makes the whole turn and scale of the char count. A char
      // without a point stays where it is.
      if (point) orbitSince(char, [1, 0, 0, 1], point)
    }
  }

  createAnchorResolver(): AnchorResolver {
    return anchorResolverOf(this, this.lines)
  }

  protected effectExtents(): EffectExtents {
    // Runs and overrides count as well as the block, so that the bounds leave room for the effects
    // of each.
    return measureEffectExtents(this.blockStyle, this.runs, this.effectOverrides)
  }

  /** Destroys every child and forgets all that was derived from them. */
  protected clearUnits(): void {
    // The children are detached first, so destroying one does not alter the list being walked.
    for (const child of this.removeChildren()) child.destroy({ children: true })
    this.chars = []
    this.words = []
    this.lines = []
    this.fragmentAnchors = []
    this.layers = this.localBounds = this.renderBounds = undefined
  }

  protected setOrigin(anchor: Point, units: readonly TextUnit[]): void {
    for (const unit of units) setUnitOrigin(unit, anchor)
  }

  protected recordRestPositions(): void {
    for (const unit of unitsOf(this)) {
      unit.origX = unit.x
      unit.origY = unit.y
    }
  }

  protected centerPivot(): void {
    // Makes the whole text turn and scale about the middle of its box at rest.
    this.pivot.copyFrom(centreOf(this.getLocalBounds()))
  }

  /**
   * Shared by the split and the style reset, so that both resolve styles from the same settings.
   */
  private runSettings() {
    const { fontSizeScale, letterSpacingEmOverride, effectOverrides } = this
    return { fontSizeScale, letterSpacingEmOverride, effectOverrides }
  }

  /** Whole words know neither runs nor decorations. */
  private takesWordMode(): boolean {
    // A font scale or any effect override needs single chars, even if the override repeats the
    // style.
    if (this.mode !== 'word' || this.fontSizeScale !== 1 || this.effectOverrides) return false
    // Beside letters in one piece, an emoji would take on their tint.
    if (this.isNeutral && /\p{RGI_Emoji}/v.test(this.content)) return false
    // Two or more runs mean single chars, whatever their styles.
    const [run, ...others] = this.runs ?? []
    if (others.length > 0 || this.blockStyle.textDecoration !== 'none') return false
    // One run that repeats the block's style changes nothing wherever it lies, so its range need
    // not be checked.
    return !run || styleRecordsEqual(run.style, pickRunStyle(this.blockStyle))
  }
}
