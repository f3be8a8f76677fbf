export {
  createAnimation,
  destroyAnimation,
  errorOf,
  loadDocument,
  loadPlayerModule,
  renderAgain,
  resizeAnimation,
} from './animation.ts'
export { applyLottieOverride } from './apply-override.ts'
export { multiplyOpacity } from './canvas-state.ts'
export { clipToMasks } from './masks.ts'
export type {
  CanvasState,
  FontManager,
  FontProbe,
  Glyph,
  LetterPose,
  LiveAnimation,
  LottieFont,
  PlayerModule,
  Renderer,
  StyleName,
  TextDrawing,
  TextElement,
} from './player-internals.ts'
