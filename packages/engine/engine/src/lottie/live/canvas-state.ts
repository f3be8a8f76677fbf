import type { CanvasState, StyleName } from './player-internals.ts'

const STYLE_NAMES: StyleName[] = [
  'FillStyle',
  'StrokeStyle',
  'LineWidth',
  'LineCap',
  'LineJoin',
  'MiterLimit',
]

/** The player sets no style that it believes the canvas to have already. */
export const forgetAppliedStyles = (state: CanvasState): void => {
  for (const name of STYLE_NAMES) state[`applied${name}`] = ''
}

export const setOpacity = (state: CanvasState, opacity: number): void => {
  state.stack[state.cArrPos]!.opacity = opacity
  state.currentOpacity = opacity
  state.nativeContext.globalAlpha = opacity
}

/** The player's own lets an inner opacity replace the outer one: translucent shapes never fade. */
export function multiplyOpacity(this: CanvasState, factor: number): void {
  const level = this.stack[this.cArrPos]!
  level.opacity *= Math.max(0, factor)
  if (this.currentOpacity === level.opacity) return
  this.currentOpacity = level.opacity
  this.nativeContext.globalAlpha = level.opacity
}
