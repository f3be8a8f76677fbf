/*
 * Measures what effects, transitions and Lottie animations cost to draw. Each shader's time is
 * divided by that of a plain copy times the texture reads listed for its id, so that a blur of 162
 * reads and a dissolve of 2 can be ranked on one scale. Lottie frames are drawn and uploaded by
 * way of the engine's player and the bare one. Both measures end their timed work with a read of
 * one pixel, because drawing calls return before the renderer is done.
 */
import {
  type Compositor,
  type CompositorTexture,
  createCompositor,
  destroyCompositor,
  drawQuad,
  acquireFilledTexture,
  releaseTexture,
} from '../../packages/engine/engine/src/compositor/index.ts'
import { applyEffectChain } from '../../packages/engine/engine/src/effects/index.ts'
import {
  createLottiePlayer,
  loadLottieAsset,
} from '../../packages/engine/engine/src/lottie/index.ts'
import {
  createAnimation,
  destroyAnimation,
  loadDocument,
  loadPlayerModule,
} from '../../packages/engine/engine/src/lottie/live/index.ts'
import { EFFECT_PRESETS, TRANSITIONS } from '../../packages/engine/engine/src/presets/index.ts'
import { renderTransition } from '../../packages/engine/engine/src/transitions/index.ts'
import { compare, secondsOf } from './comparing.page.ts'

const SIZE = { width: 540, height: 960 }
const ANIMATION = '/node_modules/lottie-web/test/animations/bodymovin.json'

/** The most texture reads for a pixel, by the beginning of the id; 1 for the others. */
const TRANSITION_READS = {
  additive: 12,
  blur: 162,
  cross_dissolve: 2,
  cross_zoom: 62,
  fast_swipe: 82,
  glitch: 6,
  lens: 186,
  liquid: 182,
  mirror_push: 21,
  push: 11,
  radial: 62,
  roll: 31,
  scene_flash: 62,
  shake: 102,
  slide_over: 31,
  soft_wipe: 162,
  spin: 31,
  spring: 62,
  stretch_pull: 93,
  stretch: 62,
  swing: 62,
  tremble: 122,
  whip: 41,
  zoom_blur: 62,
  zoom_flash: 182,
  zoom_swipe: 82,
}
/**
 * Looked up like the table above, by the beginning of the id: every effect whose id starts with
 * glow counts 19 reads.
 */
const EFFECT_READS = {
  blur: 110,
  directional: 24,
  emboss: 3,
  focus: 17,
  glitch: 3,
  glow: 19,
  irreal: 9,
  lens: 3,
  radial: 37,
  rgb_split: 3,
  sharpen: 5,
}

/**
 * The first key that begins the id wins, so a longer key must stand above a shorter one that it
 * starts with. With stretch above stretch_pull, an id beginning with stretch_pull would count 62
 * reads and not 93.
 */
const readsOf = (table: Record<string, number>, id: string): number =>
  Object.entries(table).find(([beginning]) => id.startsWith(beginning))?.[1] ?? 1

/** Only a read waits for all that was asked of the renderer. */
const finish = ({ gl }: Compositor): void =>
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4))

/** The fastest of three; the first compiles. */
const secondsOfDraw = async (
  compositor: Compositor,
  draw: () => CompositorTexture,
): Promise<number> => {
  // The texture goes back to the pool only after the read, when the renderer has finished with it,
  // so results do not pile up over the draws.
  const once = (): void => {
    const result = draw()
    finish(compositor)
    releaseTexture(compositor.texturePool, result)
  }
  // The awaits run one after the other, so the three draws never overlap.
  return Math.min(await secondsOf(once), await secondsOf(once), await secondsOf(once))
}

export const measureShaders = async (): Promise<string[]> => {
  const compositor = createCompositor(new OffscreenCanvas(1, 1))
  const { shaderCatalogue, texturePool } = compositor
  const blank = () => acquireFilledTexture(texturePool, SIZE.width, SIZE.height, () => {})
  const [from, to] = [blank(), blank()]
  // The unit of all ratios: one quad that reads one texture once for each pixel, without blending,
  // at the size of the inputs.
  const copy = () =>
    acquireFilledTexture(texturePool, SIZE.width, SIZE.height, (target) =>
      drawQuad(compositor, from, { target, blend: false }),
    )
  const draws = [
    ...TRANSITIONS.map(({ id }) => ({
      name: `transition ${id}`,
      reads: readsOf(TRANSITION_READS, id),
      draw: () => renderTransition(compositor, shaderCatalogue, from, to, id, 0.52),
    })),
    ...EFFECT_PRESETS.map(({ id }) => ({
      name: `effect ${id}`,
      reads: readsOf(EFFECT_READS, id),
      draw: () => applyEffectChain(compositor, shaderCatalogue, from, id, {}, 1, SIZE),
    })),
  ]
  const results: { name: string; ratio: number }[] = []
  for (const { name, reads, draw } of draws) {
    // Taken anew before each draw, so that a machine that slows down midway slows both sides. If
    // the copy takes 1 ms and a transition of 2 reads takes 3 ms, the ratio is 3 / (1 × 2) = 1.50.
    const baseline = await secondsOfDraw(compositor, copy)
    results.push({ name, ratio: (await secondsOfDraw(compositor, draw)) / (baseline * reads) })
  }
  destroyCompositor(compositor)
  // Dearest first: the middle element then serves as the median, and the first five are those that
  // cost most for their reads.
  results.sort((a, b) => b.ratio - a.ratio)
  return [
    `Effects and transitions, against a plain copy for each read: median ${results[results.length >> 1]!.ratio.toFixed(2)}`,
    ...results.slice(0, 5).map(({ name, ratio }) => `  ${name}: ${ratio.toFixed(2)}`),
  ]
}

export const measureLottie = async (): Promise<string[]> => {
  const asset = await loadLottieAsset(ANIMATION)
  const player = await createLottiePlayer(asset)
  const canvas = new OffscreenCanvas(asset.width, asset.height)
  const bare = createAnimation(await loadPlayerModule(), canvas)
  // A clone, because lottie-web writes into the animation data it is given and the engine's player
  // was made from the same asset.
  await loadDocument(bare, structuredClone(asset.data))
  const compositor = createCompositor(new OffscreenCanvas(1, 1))
  const { gl } = compositor
  // Stays bound throughout, so both sides upload into one texture. The premultiply setting below
  // belongs to the context and so holds for both as well.
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture())
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true)
  const uploading = (draw: (frame: number) => OffscreenCanvas) => (): void => {
    // Frames 0, 3 and so on up to 87 make 30 uploads a round. Each upload takes the canvas as it
    // is at that moment, before the next frame is drawn over it.
    for (let frame = 0; frame < 90; frame += 3) {
      gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, draw(frame))
    }
    finish(compositor)
  }
  const drawBare = (frame: number): OffscreenCanvas => {
    // The second argument makes the player take the value as a frame number and not as
    // milliseconds.
    bare.goToAndStop(frame, true)
    return canvas
  }
  const line = await compare(
    'A Lottie frame into a texture, against the bare player',
    uploading(player.render),
    uploading(drawBare),
  )
  player.destroy()
  destroyAnimation(bare)
  destroyCompositor(compositor)
  return [line]
}
