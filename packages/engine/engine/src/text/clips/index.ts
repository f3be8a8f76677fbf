/** A text clip of the document at one moment, as a texture. */

export { type BackgroundPoses, backgroundPoses, poseListOf } from './background-poses.ts'
export { layoutTextClip, type TextClipLayout, textContentBounds } from './layout-text-clip.ts'
export { prepareTextFonts } from './prepare-text-fonts.ts'
export { renderTextClip } from './render-text-clip.ts'
export { toRichTextStyle } from './style-conversion.ts'
export {
  type TextClipRequest,
  type TextTexture,
  type TextTextures,
  textureKeysOf,
} from './text-clip-request.ts'
export { createTextSprite } from './text-sprite.ts'
export { travelsPerEm, unitXOf } from './unit-animations.ts'
