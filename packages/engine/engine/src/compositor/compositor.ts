import type { PictureCache, RasterCache } from './caches/texture-cache.ts'
import type { TexturePool } from './caches/texture-pool.ts'
import type { CompositorCanvas } from './gl/context.ts'
import type { MultisampleFrame } from './gl/multisample-frame.ts'
import type { ShaderProgram } from './gl/programs.ts'
import type { SceneBatch } from './gl/scene-batch.ts'
import type { ShaderCatalogueState } from './shaders/shader-catalogue.ts'

/**
 * The drawing state of one canvas. Operations leave the framebuffer, program, viewport, scissor and
 * blending as they used them, so each sets those it depends on; they leave no texture bound, the
 * stencil test off and all channels writable.
 */
export type Compositor = ShaderCatalogueState & {
  readonly gl: WebGL2RenderingContext
  readonly canvas: CompositorCanvas

  readonly textCache: RasterCache
  readonly pictures: PictureCache
  readonly texturePool: TexturePool

  readonly quadPass: ShaderProgram
  readonly maskPass: ShaderProgram
  readonly geometryPass: ShaderProgram
  readonly paintPass: ShaderProgram
  readonly blurPass: ShaderProgram
  readonly gaussian25Pass: ShaderProgram
  readonly sceneBlurPass: ShaderProgram
  readonly sceneBatch: SceneBatch
  /** These three are made on first use. */
  alphaMergePass?: ShaderProgram
  nv12Pass?: ShaderProgram
  multisample?: MultisampleFrame

  /** Empty: a quad's vertices come from their index. */
  readonly vao: WebGLVertexArrayObject
  /** Every target is attached to this one in turn. */
  readonly framebuffer: WebGLFramebuffer
  readonly sampler: WebGLSampler
  readonly nearestSampler: WebGLSampler
  readonly mipmapSampler: WebGLSampler
  readonly lodSampler: WebGLSampler

  /** All the time spent on uploads so far, in milliseconds. */
  uploadMs: number
  untrackMemory(): void
}
