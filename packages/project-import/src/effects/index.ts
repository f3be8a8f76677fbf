export { convertClipStroke } from './clip-stroke.ts'
export { readSceneClipEffects } from './effect-windows.ts'
export { convertSceneEffect, overlayKeyOf } from './scene-effect.ts'
export { convertTransitionShader } from './transition-shader.ts'
