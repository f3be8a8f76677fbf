/** One WebGL 2 context per canvas, and every way of drawing with it. Colour is premultiplied. */

export { renderComposite, requestComposite } from './caches/composites.ts'
export { fontFacesGeneration, invalidateFontGeneration } from './caches/font-generation.ts'
export { requestPicture } from './caches/pictures.ts'
export type { PictureRequest, PictureTexture } from './caches/pictures.ts'
export { requestRaster } from './caches/rasters.ts'
export {
  acquireFilledTexture,
  acquireTexture,
  releaseTexture,
  withPooledTexture,
} from './caches/texture-pool.ts'
export type { Compositor } from './compositor.ts'
export { createCompositor, destroyCompositor } from './create-compositor.ts'
export { blurSteps } from './drawing/blur-steps.ts'
export { blurTexture } from './drawing/blur-texture.ts'
export { displayTreeProjection } from './drawing/display-tree-projection.ts'
export { drawQuad, presentTexture } from './drawing/draw-quad.ts'
export { drawSceneBlur } from './drawing/draw-scene-blur.ts'
export { clearTexture } from './drawing/targets.ts'
export { copyFrame } from './frames/copy-frame.ts'
export type { FrameCopy, FrameSource, FrameTexture } from './frames/copy-frame.ts'
export type { FramePicture, FramePixels } from './frames/upload-frame.ts'
export { readDrawnFrame } from './frames/read-drawn-frame.ts'
export { pictureByteLength, readFramePixels } from './frames/read-frame-pixels.ts'
export type { PictureFormat } from './frames/read-frame-pixels.ts'
export type { BlendMode, QuadBlend } from './gl/blending.ts'
export { loseContext, WebGLContextLostError } from './gl/context.ts'
export { maxTextureSizeOf } from './gl/textures.ts'
export type { CompositorTexture, Rectangle, Size } from './gl/textures.ts'
export { drawClipGeometry } from './paint/draw-clip-geometry.ts'
export { drawPaint } from './paint/draw-paint.ts'
export { gradientStops } from './paint/gradient-stops.ts'
export { compositorBlendOf, replayDisplayTree } from './replay/replay-display-tree.ts'
export { requestShaders, shaderProgramFor } from './shaders/shader-catalogue.ts'
export type { ShaderCatalogue, ShaderRequest } from './shaders/shader-catalogue.ts'
export { beginVisualPass, endVisualPass } from './visual-pass.ts'
