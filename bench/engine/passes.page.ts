/*
 * Runs a thousand passes of one small scene through a single compositor and checks that nothing
 * piles up: live textures, cache sizes, and WebGL objects left after teardown. The context's
 * create and delete methods are wrapped before the compositor is made, so that everything it
 * creates from then on is counted. Each pass draws new layers, runs one effect and one transition
 * over them, presents the result, reads it back and returns its textures to the pool. The counts
 * are taken between passes, and the last one after the compositor is destroyed.
 */
import {
  beginVisualPass,
  type Compositor,
  type CompositorTexture,
  copyFrame,
  createCompositor,
  destroyCompositor,
  drawClipGeometry,
  drawPaint,
  drawQuad,
  endVisualPass,
  loseContext,
  presentTexture,
  readFramePixels,
  releaseTexture,
  renderComposite,
  requestPicture,
  requestRaster,
  requestShaders,
} from '../../packages/engine/engine/src/compositor/index.ts'
import {
  applyEffectChain,
  buildEffectPrograms,
} from '../../packages/engine/engine/src/effects/index.ts'
import { EFFECT_PRESETS, TRANSITIONS } from '../../packages/engine/engine/src/presets/index.ts'
import { renderTransition } from '../../packages/engine/engine/src/transitions/index.ts'

const SIZE = { width: 96, height: 54 }
const PASSES = 1000
/** Room for four pictures: the caches are full, and evicting, before the tenth pass. */
const CACHE_BYTES = 4.5 * SIZE.width * SIZE.height * 4
/**
 * Each name is joined to create and delete to form the names of the two methods to wrap, as in
 * createTexture and deleteTexture.
 */
const KINDS = ['Texture', 'Program', 'Shader', 'Buffer', 'Sampler', 'Framebuffer', 'Renderbuffer']

/** Keeps the objects that a context has made and not deleted. */
const watchObjects = (gl: WebGL2RenderingContext): Set<unknown> => {
  const alive = new Set<unknown>()
  const methods = gl as unknown as Record<string, (argument: unknown) => unknown>
  for (const kind of [...KINDS, 'VertexArray']) {
    // The native method is taken before its property is replaced, or the wrapper would call
    // itself. It needs bind because WebGL methods throw when called without their context.
    const make = methods[`create${kind}`]!.bind(gl)
    const remove = methods[`delete${kind}`]!.bind(gl)
    // The argument matters for createShader, which takes the shader's type; the other create
    // methods take none.
    methods[`create${kind}`] = (argument) => {
      const made = make(argument)
      alive.add(made)
      return made
    }
    // Set.delete answers false for an object that is not in the set, so a second delete of the
    // same object, or one of null, stops here.
    methods[`delete${kind}`] = (made) => alive.delete(made) && remove(made)
  }
  return alive
}

/** A video frame, a still and a shape, all new in every pass. */
const drawLayers = (compositor: Compositor, target: CompositorTexture, key: string): void => {
  const image = new ImageData(SIZE.width, SIZE.height)
  const shown = { displayWidth: SIZE.width, displayHeight: SIZE.height, rotation: 0, flip: false }
  const [frame] = copyFrame(compositor, { colour: { image, ...shown } }, [SIZE])
  const geometry = { cornerRadius: [0.2, 0.2, 0.2, 0.2] }
  drawClipGeometry(compositor, frame!.handle, geometry, { ...SIZE, target })
  frame!.close()
  const still = requestPicture(compositor, { ...SIZE, key, pixels: () => image, premultiply: true })
  // The raster and the picture share the pass number as their key, so no later pass asks for
  // either under a key used before.
  const shape = requestRaster(compositor, key, () => ({
    ...SIZE,
    metadata: undefined,
    render: (raster) => drawPaint(compositor, '#f80', {}, { ...SIZE, target: raster }),
  }))
  drawQuad(compositor, still.handle, { target, mask: shape.handle })
}

const drawPass = (compositor: Compositor, pass: number): void => {
  const { shaderCatalogue, texturePool } = compositor
  // The two lists are walked independently and start again at their ends: with 7 effects, pass 9
  // would take the one at index 2.
  const effect = EFFECT_PRESETS[pass % EFFECT_PRESETS.length]!.id
  const transition = TRANSITIONS[pass % TRANSITIONS.length]!.id
  const needs = { effects: new Map([[effect, {}]]), transitions: new Set([transition]), lut: false }
  beginVisualPass(compositor, SIZE.width, SIZE.height)
  // The programs of this pass's effect and transition are requested before the draws that need
  // them; the count of those compiled at a draw is reported at the end.
  requestShaders(compositor, buildEffectPrograms(needs), true)
  const layers = renderComposite(compositor, SIZE.width, SIZE.height, (target) =>
    drawLayers(compositor, target, String(pass)),
  )
  const affected = applyEffectChain(compositor, shaderCatalogue, layers, effect, {}, pass, SIZE)
  const mixed = renderTransition(compositor, shaderCatalogue, layers, affected, transition, 0.52)
  presentTexture(compositor, mixed, { flipY: true })
  // None can go back earlier: layers feeds both the effect and the transition, affected feeds the
  // transition, and mixed is what gets presented.
  for (const texture of [layers, affected, mixed]) releaseTexture(texturePool, texture)
  // NV12 holds one byte of brightness for each pixel and two bytes of colour for each block of
  // four, so 96 by 54 pixels take 7,776 bytes.
  const bytes = new Uint8Array(SIZE.width * SIZE.height * 1.5)
  readFramePixels(compositor, 'nv12', SIZE.width, SIZE.height, bytes)
  endVisualPass(compositor)
}

export const measurePasses = async (): Promise<string[]> => {
  const canvas = new OffscreenCanvas(SIZE.width, SIZE.height)
  const gl = canvas.getContext('webgl2', { antialias: false })!
  // Wrapping has to come before createCompositor, since objects made earlier would be missing from
  // the set.
  const alive = watchObjects(gl)
  const budgets = { textCacheBytes: CACHE_BYTES, stillTextureBytes: CACHE_BYTES }
  const compositor = createCompositor(canvas, budgets)
  const caches = [compositor.textCache, compositor.pictures, compositor.texturePool]
  const textures: number[] = []
  let passesOverBudget = 0
  for (let pass = 0; pass < PASSES; pass += 1) {
    drawPass(compositor, pass)
    textures.push([...alive].filter((made) => made instanceof WebGLTexture).length)
    // This counts passes and not caches: two caches over their limits in one pass still add one.
    if (caches.some(({ bytes, maxBytes }) => bytes > maxBytes)) passesOverBudget += 1
  }
  const { compiledAtDraw } = compositor.shaderStats
  destroyCompositor(compositor)
  loseContext(gl)
  // The peak of the first ten passes, while the caches fill, is the yardstick for the 990 that
  // follow.
  return [
    `${PASSES} passes of a mixed scene: at most ${Math.max(...textures.slice(10))} live textures, against ${Math.max(...textures.slice(0, 10))} up to the tenth`,
    `  compiled at a draw: ${compiledAtDraw}; passes over a budget: ${passesOverBudget}; objects left at the end: ${alive.size}`,
  ]
}
