/*
 * Builds the drawing state of a canvas and takes it apart again. Creation opens the context,
 * reports its texture limit, checks the budgets, makes the caches and then the GPU objects, and
 * only at the end starts tracking memory and watching for context loss. Destruction stops the
 * tracking first and then deletes caches, shaders, programs, samplers and the remaining objects.
 * Whatever creation or a first use adds to the compositor needs its counterpart there.
 */
import { getDeviceBudgets, reportMaxTextureSize } from '../device/index.ts'
import { deleteTransientRasters } from './caches/rasters.ts'
import { createRasterCache, createTextureCache, emptyTextureCache } from './caches/texture-cache.ts'
import { createTexturePool, destroyTexturePool } from './caches/texture-pool.ts'
import type { Compositor } from './compositor.ts'
import { gpuTrace, openContext, rendererNameOf, watchContextLoss } from './gl/context.ts'
import type { CompositorCanvas } from './gl/context.ts'
import { created } from './gl/created.ts'
import { destroyMultisampleFrame } from './gl/multisample-frame.ts'
import { createSampler } from './gl/samplers.ts'
import { createSceneBatch, destroySceneBatch } from './gl/scene-batch.ts'
import { maxTextureSizeOf } from './gl/textures.ts'
import { trackCompositorMemory } from './memory-usage.ts'
import {
  GAUSSIAN25_FRAGMENT,
  GAUSSIAN9_FRAGMENT,
  SCENE_BLUR_FRAGMENT,
  SCENE_BLUR_VERTEX,
} from './shaders/blur-sources.ts'
import { CLIP_GEOMETRY_FRAGMENT, PAINT_FRAGMENT } from './shaders/paint-sources.ts'
import { buildPassProgram, deleteShaderProgram } from './shaders/pass-program.ts'
import { MASK_FRAGMENT, QUAD_FRAGMENT } from './shaders/quad-sources.ts'
import { createShaderCatalogueState, destroyShaderCatalogue } from './shaders/shader-catalogue.ts'

/** Budgets in bytes; those of the device by default. */
export type CompositorOptions = {
  /**
   * Covers cached rasters with their keys and metadata; transient textures are not counted.
   */
  textCacheBytes?: number
  /**
   * Covers textures lying idle in the pool, so those on loan can exceed it.
   */
  texturePoolBytes?: number
  stillTextureBytes?: number
}

const checkedBudget = (name: string, bytes: number): number => {
  // Zero is accepted, and then no raster is ever cached. NaN has to be refused: `pool.bytes > NaN`
  // is false, so the pool would never be trimmed.
  if (Number.isFinite(bytes) && bytes >= 0) return bytes
  throw new Error(`${name} budget must be finite and nonnegative`)
}

const createCaches = (gl: WebGL2RenderingContext, options: CompositorOptions) => {
  // Defaults replace only options that are undefined, so an explicit 0 stays 0.
  const { gpu } = getDeviceBudgets()
  const {
    textCacheBytes = gpu.rasterCache,
    texturePoolBytes = gpu.texturePool,
    stillTextureBytes = gpu.stillTextures,
  } = options
  // Nothing here makes a GPU object, so a refused budget throws before `createDrawingObjects` has
  // built any programs or samplers.
  return {
    textCache: createRasterCache(checkedBudget('Text cache', textCacheBytes)),
    texturePool: createTexturePool(gl, checkedBudget('Texture pool', texturePoolBytes)),
    pictures: createTextureCache(checkedBudget('Still texture', stillTextureBytes)),
  }
}

/**
 * Holds what every compositor needs from the start. An object added here must also be deleted in
 * `destroyCompositor`, by way of `PASS_PROGRAMS` or `SAMPLERS` if it is a program or a sampler.
 */
const createDrawingObjects = (gl: WebGL2RenderingContext) => ({
  quadPass: buildPassProgram({ gl }, QUAD_FRAGMENT),
  vao: created(gl.createVertexArray(), 'WebGL vertex array'),
  framebuffer: created(gl.createFramebuffer(), 'WebGL framebuffer'),
  sampler: createSampler(gl, { filter: 'linear' }),
  nearestSampler: createSampler(gl, { filter: 'nearest' }, 'nearest sampler'),
  mipmapSampler: createSampler(gl, { filter: 'mipmap' }, 'mipmap sampler'),
  lodSampler: createSampler(gl, { filter: 'mipmap' }, 'level-of-detail sampler'),
  blurPass: buildPassProgram({ gl }, GAUSSIAN9_FRAGMENT),
  gaussian25Pass: buildPassProgram({ gl }, GAUSSIAN25_FRAGMENT),
  sceneBlurPass: buildPassProgram({ gl }, SCENE_BLUR_FRAGMENT, SCENE_BLUR_VERTEX),
  sceneBatch: createSceneBatch(gl),
  maskPass: buildPassProgram({ gl }, MASK_FRAGMENT),
  geometryPass: buildPassProgram({ gl }, CLIP_GEOMETRY_FRAGMENT),
  paintPass: buildPassProgram({ gl }, PAINT_FRAGMENT),
})

export const createCompositor = (
  canvas: CompositorCanvas,
  options: CompositorOptions = {},
): Compositor => {
  const gl = openContext(canvas)
  const renderer = rendererNameOf(gl)
  // Before the budgets are read: small textures lower the class of the GPU.
  reportMaxTextureSize({ maxTextureSize: maxTextureSizeOf(gl), renderer })
  const compositor: Compositor = {
    gl,
    canvas,
    ...createCaches(gl, options),
    ...createDrawingObjects(gl),
    ...createShaderCatalogueState(gl),
    uploadMs: 0,
    // Both functions are constants declared further down, so this method may be called only once
    // `createCompositor` has got past them; earlier it would throw.
    untrackMemory() {
      stopTracking()
      stopWatching()
    },
  }
  // Starts after all objects exist, so a construction that throws leaves nothing tracked.
  const stopTracking = trackCompositorMemory(compositor)
  const stopWatching = watchContextLoss(canvas)
  gpuTrace.CONTEXT_CREATED({ renderer })
  return compositor
}

const destroyCaches = (compositor: Compositor): void => {
  const { gl, textCache } = compositor
  emptyTextureCache(gl, textCache)
  // Transient textures are not among the cache's entries, so emptying the cache does not delete
  // them.
  deleteTransientRasters(compositor)
  textCache.composites.clear()
  textCache.pending.clear()
  // Ends a pass still in progress: a raster requested after this throws in `requireActivePass`
  // instead of using deleted objects.
  textCache.active = false
  emptyTextureCache(gl, compositor.pictures)
  // The pool deletes textures on loan as well as idle ones. It also marks itself destroyed, so a
  // texture handed over later is deleted at once rather than kept.
  destroyTexturePool(compositor.texturePool)
}

/**
 * Includes the two programs made on first use, which may be absent. A program field left out of
 * this list would outlive the compositor.
 */
const PASS_PROGRAMS = [
  'quadPass',
  'blurPass',
  'gaussian25Pass',
  'sceneBlurPass',
  'maskPass',
  'geometryPass',
  'paintPass',
  'alphaMergePass',
  'nv12Pass',
] as const

const SAMPLERS = ['sampler', 'nearestSampler', 'mipmapSampler', 'lodSampler'] as const

/** Works on a lost context too. Frame copies stay with their holders. */
export const destroyCompositor = (compositor: Compositor): void => {
  const { gl, multisample } = compositor
  // Comes first, so that memory reports stop listing this compositor before its caches are taken
  // apart.
  compositor.untrackMemory()
  destroyCaches(compositor)
  destroyShaderCatalogue(compositor)
  destroySceneBatch(gl, compositor.sceneBatch)
  if (multisample) destroyMultisampleFrame(gl, multisample)
  // WebGL puts off deleting a program while it is the current one, so none may stay in use.
  gl.useProgram(null)
  for (const name of PASS_PROGRAMS) {
    const program = compositor[name]
    if (program) deleteShaderProgram(compositor, program)
  }
  for (const name of SAMPLERS) gl.deleteSampler(compositor[name])
  gl.deleteFramebuffer(compositor.framebuffer)
  gl.deleteVertexArray(compositor.vao)
  // The optional fields are reset so that they do not go on naming deleted objects; the readonly
  // ones keep their old handles, and the compositor must not be drawn with again.
  compositor.multisample = undefined
  compositor.alphaMergePass = undefined
  compositor.nv12Pass = undefined
}
