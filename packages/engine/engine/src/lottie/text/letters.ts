/*
 * Draws and measures text layers with the canvas's own text calls. Building the text style turns
 * the current text data into colours, an outline width and a font string, which drawing and
 * measuring then read, so it has to come first. For a frame, the letters are paired with their
 * poses, and each is drawn through the renderer, which hands it to the canvas state. That state
 * writes the styles that changed to the native context just before the text call.
 */
import type {
  CanvasState,
  LetterPose,
  Renderer,
  StyleName,
  TextDrawing,
  TextElement,
} from '../live/index.ts'
import { cssFontOf } from './font-style.ts'

const STROKE_STYLES: StyleName[] = ['StrokeStyle', 'LineWidth', 'LineCap', 'LineJoin', 'MiterLimit']

const applyChanged = (state: CanvasState, name: StyleName): void => {
  // The current value is what was asked for, and the applied one is what the native context last
  // got. Writing only on a difference spares the canvas a write for each letter of the same style.
  const wanted = state[`current${name}`]
  if (state[`applied${name}`] === wanted) return
  state[`applied${name}`] = wanted
  // Canvas properties start with a small letter: LineWidth is written as lineWidth.
  Reflect.set(state.nativeContext, name[0]!.toLowerCase() + name.slice(1), wanted)
}

export function fillTextCached(this: CanvasState, ...drawing: TextDrawing): void {
  applyChanged(this, 'FillStyle')
  this.nativeContext.fillText(...drawing)
}

export function strokeTextCached(this: CanvasState, ...drawing: TextDrawing): void {
  for (const name of STROKE_STYLES) applyChanged(this, name)
  this.nativeContext.strokeText(...drawing)
}

export function rendererFillText(this: Renderer, ...drawing: TextDrawing): void {
  this.contextData.fillText(...drawing)
}

export function rendererStrokeText(this: Renderer, ...drawing: TextDrawing): void {
  this.contextData.strokeText(...drawing)
}

export function buildLottieTextStyle(this: TextElement): void {
  const { l: letters = [], fc, sc, sw = 0, f: fontName, finalSize } = this.textProperty.currentData
  this.renderedLetters = Array.from({ length: letters.length })
  this.fill = Boolean(fc)
  this.values.fill = fc ? this.buildColor(fc) : 'rgba(0,0,0,0)'
  this.stroke = Boolean(sc)
  if (sc) Object.assign(this.values, { stroke: this.buildColor(sc), sWidth: sw })
  this.values.fValue = cssFontOf(this.globalData.fontManager.getFontByName(fontName), finalSize)
}

/** The letters that show, where the text's animators have put them for this frame. */
const posedLettersOf = (element: TextElement): { text: string; pose?: LetterPose }[] => {
  element.validateText()
  const { textAnimator, textProperty } = element
  if (!element.data.singleShape)
    textAnimator.getMeasures(textProperty.currentData, element.lettersChangedFlag)
  // Line breaks are dropped only after the pairing, because the poses are indexed with them
  // counted: in a, break, b the last letter takes pose 2, not 1.
  return (textProperty.currentData.l ?? []).flatMap(({ val, n: isLineBreak }, index) =>
    isLineBreak ? [] : [{ text: val, pose: textAnimator.renderedLetters[index] }],
  )
}

/** An outline can be animated away, so 0 is a width too. */
const widthOf = (animated: LetterPose['sw'], own: number): number =>
  typeof animated === 'number' ? animated : own

export function renderLottieTextLetters(this: TextElement): void {
  const letters = posedLettersOf(this)
  const { renderer, canvasContext } = this.globalData
  const { values } = this
  this.canvasContext.font = values.fValue
  canvasContext.font = values.fValue
  renderer.ctxLineCap('butt')
  renderer.ctxLineJoin('miter')
  renderer.ctxMiterLimit(4)
  for (const { text, pose } of letters) {
    if (pose) {
      // Save and restore enclose a posed letter, so its transform and opacity do not add up with
      // those of the next one. A letter without a pose is drawn at the origin of the layer.
      renderer.save()
      renderer.ctxTransform(pose.p)
      renderer.ctxOpacity(pose.o)
    }
    if (this.fill) {
      renderer.ctxFillStyle(pose?.fc || values.fill)
      renderer.fillText(text, 0, 0)
    }
    // A canvas ignores a width of 0 and would stroke with the one before.
    const strokeWidth = this.stroke ? widthOf(pose?.sw, values.sWidth) : 0
    if (strokeWidth > 0) {
      renderer.ctxLineWidth(strokeWidth)
      renderer.ctxStrokeStyle(pose?.sc || values.stroke)
      renderer.strokeText(text, 0, 0)
    }
    if (pose) renderer.restore()
  }
}

export function measureLottieTextBounds(this: TextElement): {
  top: number
  left: number
  width: number
  height: number
} {
  const letters = posedLettersOf(this)
  const context = this.globalData.canvasContext
  // The edges start the wrong way round, so the first letter replaces all four.
  let [left, top] = [Number.MAX_SAFE_INTEGER, Number.MAX_SAFE_INTEGER]
  let [right, bottom] = [Number.MIN_SAFE_INTEGER, Number.MIN_SAFE_INTEGER]
  // The context is shared with drawing, so the font and baseline set for measuring must be undone
  // afterwards.
  context.save()
  context.font = this.values.fValue
  context.textBaseline = 'top'
  for (const { text, pose } of letters) {
    // Items 12 and 13 of the pose's matrix are its shift in x and y. Its scale and rotation do not
    // enter the bounds.
    const [x, y] = [pose?.p[12] ?? 0, pose?.p[13] ?? 0]
    const ink = context.measureText(text)
    // Canvas counts the left and ascent distances as positive away from the origin, hence the
    // minus: a letter at x 10 with 2 to the left and 30 to the right spans 8 to 40.
    left = Math.min(left, x - ink.actualBoundingBoxLeft)
    right = Math.max(right, x + ink.actualBoundingBoxRight)
    top = Math.min(top, y - ink.actualBoundingBoxAscent)
    bottom = Math.max(bottom, y + ink.actualBoundingBoxDescent)
  }
  context.restore()
  return { top, left, width: right - left, height: bottom - top }
}
