/*
 * Walks a display tree depth first and draws what shows into one target texture, a parent before
 * its children. A node's mask becomes either a scissor rectangle or one more stencil level, under
 * which the node and its subtree are drawn. The Replay holds what stays the same for the whole
 * walk, while a Masking is passed down and replaced by a new object at a mask, so siblings are
 * unaffected. Anything that cannot be reproduced throws, and the textures are released even then.
 */
import { BLEND_MODES, Container, Graphics, Sprite } from '../../scene-graph/index.ts'
import type { DisplayObject } from '../../scene-graph/index.ts'
import type { Compositor } from '../compositor.ts'
import { displayTreeProjection } from '../drawing/display-tree-projection.ts'
import { drawSceneBatch } from '../drawing/draw-scene-batch.ts'
import type { SceneStencil } from '../drawing/draw-scene-batch.ts'
import { clearStencil } from '../drawing/targets.ts'
import type { BlendMode } from '../gl/blending.ts'
import type { CompositorTexture, Rectangle, Size } from '../gl/textures.ts'
import { maskScissor } from './mask-scissor.ts'
import type { ReplayFrame } from './mask-scissor.ts'
import { graphicsBatches, nodeBatches } from './node-batches.ts'
import type { NodeBatch } from './node-batches.ts'
import { DisplayTreeReplayError, typeNameOf } from './replay-error.ts'
import { createReplayTextures } from './replay-textures.ts'
import type { ReplayTextures, TextKeyOf } from './replay-textures.ts'

type Replay = {
  compositor: Compositor
  target: CompositorTexture
  frame: ReplayFrame
  projection: number[]
  viewport?: Size
  resolution: number
  textures: ReplayTextures
  /** The node whose filters the caller applies itself. */
  filteredByCaller?: DisplayObject
}

/** What the masks above a node leave to it; the scissor counts its rows from the top. */
type Masking = { stencil: number; scissor?: Rectangle }

const BLENDS = new Map<BLEND_MODES, BlendMode>([
  [BLEND_MODES.NORMAL, 'normal'],
  [BLEND_MODES.ADD, 'add'],
  [BLEND_MODES.SCREEN, 'screen'],
  [BLEND_MODES.MULTIPLY, 'multiply'],
])

/** Nothing for the modes of the scene graph that the compositor cannot draw. */
export const compositorBlendOf = (mode: BLEND_MODES): BlendMode | undefined => BLENDS.get(mode)

/**
 * For a root frame the rows are counted from the other end: at height 45 and resolution 2, a
 * scissor with y 10 and height 60 moves to y 90 - 60 - 10 = 20.
 */
const scissorOf = ({ frame, resolution }: Replay, { scissor }: Masking): Rectangle | undefined =>
  scissor && frame.root
    ? { ...scissor, y: Math.round(frame.height * resolution) - scissor.height - scissor.y }
    : scissor

const drawBatches = (
  replay: Replay,
  batches: readonly NodeBatch[],
  masking: Masking,
  write?: SceneStencil['write'],
): void => {
  const { compositor, target, projection, viewport, textures } = replay
  for (const { geometry, texture, blendMode, translation } of batches) {
    const blend = compositorBlendOf(blendMode)
    if (!blend) throw new DisplayTreeReplayError(`blend mode ${blendMode}`)
    // The stencil stays out of play at level 0 except when a mask is being written, which has to
    // start from that level.
    drawSceneBatch(compositor, geometry, {
      ...textures.take(texture.baseTexture),
      target,
      projection,
      translation,
      viewport,
      blend,
      scissor: scissorOf(replay, masking),
      stencil: write || masking.stencil > 0 ? { ref: masking.stencil, write } : undefined,
    })
  }
}

const drawContent = (replay: Replay, node: DisplayObject, masking: Masking): void => {
  // The text has to be redrawn before nodeBatches reads the texture's size and state. Testing for
  // Sprite rather than Text also covers a plain sprite that shows the texture of a text.
  if (node instanceof Sprite) replay.textures.refresh(node.texture.baseTexture)
  drawBatches(replay, nodeBatches(node), masking)
  if (node instanceof Container) for (const child of node.children) visit(replay, child, masking)
}

const drawMasked = (replay: Replay, node: DisplayObject, mask: object, outer: Masking): void => {
  // graphicsBatches leaves out children, so a mask that has some would be cut to its own shapes;
  // it is refused instead.
  if (!(mask instanceof Graphics) || mask.children.length > 0) {
    throw new DisplayTreeReplayError(`mask ${typeNameOf(mask)}`)
  }
  // Where the mask comes down to a rectangle, narrowing the outer scissor is enough and the
  // stencil level stays as it was.
  const scissor = maskScissor(mask, replay.frame, replay.resolution, outer.scissor)
  if (scissor) {
    drawContent(replay, node, { ...outer, scissor })
    return
  }
  // A hidden mask yields no shapes, so no pixel is raised to the inner level and the content does
  // not show.
  const shapes = mask.visible && mask.worldAlpha > 0 ? graphicsBatches(mask) : []
  const inner = { ...outer, stencil: outer.stencil + 1 }
  // A nested mask must not clear, because the counts of the masks around it are still in use.
  if (outer.stencil === 0) clearStencil(replay.compositor, replay.target)
  // Two nested masks count up in turn: the outer one raises its pixels from 0 to 1, the inner one
  // raises those it shares from 1 to 2, and the content is drawn at 2. Lowering 2 to 1 afterwards
  // lets later siblings inside the outer mask find its level intact.
  drawBatches(replay, shapes, outer, 'increment')
  drawContent(replay, node, inner)
  // At the outermost level nothing tests the stencil, and the next mask clears it.
  if (outer.stencil > 0) drawBatches(replay, shapes, inner, 'decrement')
}

const visit = (replay: Replay, node: DisplayObject, masking: Masking): void => {
  // A node that does not show takes its whole subtree with it, including parts that would
  // otherwise be refused.
  if (!node.visible || !node.renderable || node.worldAlpha <= 0) return
  const { filters, mask } = node
  if (node !== replay.filteredByCaller && filters?.some(({ enabled }) => enabled)) {
    throw new DisplayTreeReplayError(`filters ${filters.map(typeNameOf).join('+')}`)
  }
  if (mask) drawMasked(replay, node, mask, masking)
  else drawContent(replay, node, masking)
}

/**
 * Draws a display tree over what the target holds, with its world transforms as they stand.
 * `resolution` is the target's pixels per scene unit; `viewport` its drawn pixels, if not all.
 */
export const replayDisplayTree = (
  compositor: Compositor,
  root: DisplayObject,
  target: CompositorTexture,
  frame: ReplayFrame,
  textKeyOf: TextKeyOf,
  viewport?: Size,
  allowRootFilters = false,
  resolution = 1,
): void => {
  // This borrows no texture yet, so it can stand outside the try.
  const textures = createReplayTextures(compositor, root, textKeyOf)
  const replay: Replay = {
    compositor,
    target,
    frame,
    projection: displayTreeProjection(frame, frame.root ?? false, frame.translate),
    viewport,
    resolution,
    textures,
    filteredByCaller: allowRootFilters ? root : undefined,
  }
  try {
    visit(replay, root, { stencil: 0 })
  } finally {
    textures.release()
  }
}
