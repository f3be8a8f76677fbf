/** One WebGL 2 context per canvas, and every way of drawing with it. Colour is premultiplied. */

export { renderComposite, requestComposite } from './caches/composites.ts'
export type { CompositeSource } from './caches/composites.ts'
export { fontFacesGeneration, invalidateFontGeneration } from './caches/font-generation.ts'
export { requestPicture } from './caches/pictures.ts'
export type { PictureRequest, PictureTexture } from './caches/pictures.ts'
export { peekRaster, requestRaster } from './caches/rasters.ts'
export type { RasterSource } from './caches/rasters.ts'
export type { DescribedTexture } from './caches/texture-cache.ts'
export {
  acquireFilledTexture,
  acquireTexture,
  releaseTexture,
  withPooledTexture,
} from './caches/texture-pool.ts'
export type { TexturePool } from './caches/texture-pool.ts'
export type { Compositor } from './compositor.ts'
export { createCompositor, destroyCompositor } from './create-compositor.ts'
export { blurTexture } from './drawing/blur-texture.ts'
export { displayTreeProjection } from './drawing/display-tree-projection.ts'
export { drawQuad, drawWithProgram, presentTexture } from './drawing/draw-quad.ts'
export { drawSceneBlur } from './drawing/draw-scene-blur.ts'
export type { DrawQuadOptions } from './drawing/quad-options.ts'
export { clearTexture } from './drawing/targets.ts'
export { pictureByteLength, readFramePixels } from './frames/read-frame-pixels.ts'
export type { PictureFormat } from './frames/read-frame-pixels.ts'
export type { BlendMode } from './gl/blending.ts'
export { loseContext, WebGLContextLostError } from './gl/context.ts'
export type { ShaderProgram } from './gl/programs.ts'
export { maxTextureSizeOf } from './gl/textures.ts'
export type { CompositorTexture, Rectangle, Size } from './gl/textures.ts'
export type { UniformValue, UniformValues } from './gl/uniform-values.ts'
export { drawClipGeometry } from './paint/draw-clip-geometry.ts'
export type { ClipGeometry, ClipGeometryOptions } from './paint/draw-clip-geometry.ts'
export { drawPaint } from './paint/draw-paint.ts'
export { requestShaders, shaderProgramFor } from './shaders/shader-catalogue.ts'
export type { ShaderCatalogue, ShaderRequest } from './shaders/shader-catalogue.ts'
export { beginVisualPass, endVisualPass } from './visual-pass.ts'
