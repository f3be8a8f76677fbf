/** The inside of lottie-web's canvas player, as far as it is used. Holds for the pinned version. */

import type { JsonRecord } from '../document/index.ts'

export type FontProbe = { node: HTMLElement; w: number; parent: HTMLElement }

export type LottieFont = {
  fName?: string
  fFamily?: string
  fStyle?: string
  fWeight?: string
  fPath?: string
  fOrigin?: string
  origin?: number
  loaded?: boolean
  monoCase?: FontProbe
  sansCase?: FontProbe
  helper?: { measureText(text: string): number }
  cache?: Record<string, number>
}

/** A letter that a document brings along; its width is in hundredths of the font size. */
export type Glyph = { ch: string; style?: string; fFamily?: string; w: number }

export type FontManager = {
  chars?: Glyph[]
  fonts?: LottieFont[]
  isLoaded: boolean
  getFontByName(name: string): LottieFont
  measureText(text: string, fontName: string | undefined, size: number): number
  checkLoadedFonts(): void
}

export type StyleName =
  | 'FillStyle'
  | 'StrokeStyle'
  | 'LineWidth'
  | 'LineCap'
  | 'LineJoin'
  | 'MiterLimit'

export type TextDrawing = [text: string, x: number, y: number, maxWidth?: number]

/** Added by the text patch. */
type DrawsText = {
  fillText(...drawing: TextDrawing): void
  strokeText(...drawing: TextDrawing): void
}

/** Remembers which styles are wanted and which the real canvas has. */
export type CanvasState = Record<`${'current' | 'applied'}${StyleName}`, unknown> &
  DrawsText & {
    nativeContext: OffscreenCanvasRenderingContext2D
    currentOpacity: number
    /** One level for each save; `cArrPos` is the current one. */
    stack: { opacity: number }[]
    cArrPos: number
  }

export type GlobalData = {
  canvasContext: OffscreenCanvasRenderingContext2D
  fontManager: FontManager
  renderer: Renderer
  blendMode?: unknown
}

export type Renderer = DrawsText & {
  elements: (LayerElement | undefined)[]
  contextData: CanvasState
  globalData: GlobalData
  /** -1 for none. */
  renderedFrame: number
  renderFrame(frame: number, force: boolean): void
  /** With `all`, the canvas saves its own state too. */
  save(all?: boolean): void
  restore(): void
  ctxTransform(matrix: ArrayLike<number>): void
  ctxOpacity(opacity: number): void
} & Record<`ctx${StyleName}`, (value: string | number) => void>

export type LayerElement = {
  data: { nm?: string; ty: number; singleShape?: boolean }
  elements?: (LayerElement | undefined)[]
  /** Of a layer with a matte: what lies beneath it, and the layer itself. */
  buffers?: [OffscreenCanvas, OffscreenCanvas]
  /** Ends the drawing of the layer. */
  exitLayer(): void
}

export type MattedElement = LayerElement & {
  data: { tt: number; tp: number; hasLuminanceMatte?: boolean }
  buffers: [OffscreenCanvas, OffscreenCanvas]
  canvasContext: OffscreenCanvasRenderingContext2D
  comp: { getElementById(index: number): { renderFrame(evenIfMatte: true): void } }
  globalData: GlobalData
}

type Points = [x: number, y: number][]

/** Corners, the handles that lead to and from each, and whether it is closed. */
export type MaskOutline = { v: Points; i: Points; o: Points; c: boolean; _length: number }

export type MaskManager = {
  hasMasks: boolean
  masksProperties: { mode: string; inv?: boolean }[]
  viewData: { v: MaskOutline }[]
  element: {
    canvasContext: OffscreenCanvasRenderingContext2D
    finalTransform: { mat: { props: ArrayLike<number> } }
    globalData: GlobalData
  }
}

export type LiveProperty<Value> = {
  v: Value
  keyframes?: JsonRecord[]
  effectsSequence: unknown[]
  _caching?: { lastFrame: number; lastIndex: number }
}

export type ShapeData = {
  ty: string
  nm?: string
  it?: ShapeData[]
  c?: { k: unknown }
  w?: { k: unknown }
  g?: { p: number; k: { k: unknown } }
}

/** What the player keeps for the shape at the same place of the layer's data. */
export type ShapeItem = {
  it: ShapeItem[]
  style: { co?: string; wi?: number; grd?: CanvasGradient }
  c: LiveProperty<ArrayLike<number>>
  w: LiveProperty<number>
  g: {
    c: Uint8ClampedArray
    o: Float32Array
    prop: LiveProperty<ArrayLike<number>>
    _hasOpacity: boolean | number
    _collapsable: boolean
  }
}

export type ShapeElement = LayerElement & { shapesData: ShapeData[]; itemsData: ShapeItem[] }

export type TextDocument = {
  t: string
  f: string
  fc?: number[]
  sc?: number[]
  sw?: number
  s: number
  lh: number
  /** Raises the text. */
  ls: number
  /** 0 is left, 1 right, 2 centred. */
  j: number
  finalSize: number
  ascent: number
  /** Of a text without a box, the width of its widest line. */
  boxWidth: number
  /** `n` marks a line break. */
  l?: { val: string; n: boolean }[]
}

/** A letter's transform, opacity and animated paints, which are empty when nothing animates them. */
export type LetterPose = {
  p: ArrayLike<number>
  o: number
  fc?: string
  sc?: string
  sw?: number | ''
}

export type TextElement = LayerElement & {
  comp: { data: { w: number; h: number } }
  finalTransform: { mat: { props: ArrayLike<number> } }
  maskManager: MaskManager
  globalData: GlobalData
  canvasContext: OffscreenCanvasRenderingContext2D
  textProperty: {
    currentData: TextDocument
    data: { d: { k: { s: TextDocument }[] } }
    _mdf: boolean
    _isFirstFrame: boolean
  }
  textAnimator: {
    renderedLetters: (LetterPose | undefined)[]
    getMeasures(document: TextDocument, lettersChanged: boolean): void
  }
  lettersChangedFlag: boolean
  renderedLetters: unknown[]
  fill: boolean
  stroke: boolean
  values: { fill: string; stroke: string; sWidth: number; fValue: string }
  buildColor(channels: number[]): string
  validateText(): void
  updateDocumentData(changes: Partial<TextDocument>, keyframe: number): void
}

export type LiveAnimation = {
  renderer: Renderer
  isLoaded: boolean
  totalFrames: number
  addEventListener(name: 'error', listener: (event: { nativeError?: unknown }) => void): void
  addEventListener(name: 'DOMLoaded' | 'data_failed', listener: () => void): void
  setupAnimation(document: unknown): void
  checkLoaded(): void
  triggerConfigError(error: unknown): void
  setSubframe(isOn: boolean): void
  goToAndStop(frame: number, isFrame: true): void
  resize(width: number, height: number): void
  destroy(): void
}

export type PlayerModule = { loadAnimation(settings: object): LiveAnimation }
