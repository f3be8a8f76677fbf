/*
 * Draws a whole frame plan into one output texture. The output is cleared, then the backdrops and
 * the items are drawn in the plan's order, each over what is already there. Clips, groups,
 * transitions and captions add to the output, whereas an adjustment reads everything drawn so far
 * and replaces it with a processed copy. One drawing context and one surface are passed down to
 * all of these steps.
 */
import type { Composition } from '@kavrix/editor-document'

import {
  clearTexture,
  type Compositor,
  type CompositorTexture,
  drawClipGeometry,
  drawPaint,
  drawQuad,
  renderComposite,
  requestPicture,
} from '../../compositor/index.ts'
import { applyEffectChain } from '../../effects/index.ts'
import {
  displayBoxOf,
  type FramePlan,
  type PlanBackdrop,
  planBlurredBackdrop,
  type PlanItem,
  type PlannedAdjustment,
} from '../plans/index.ts'
import type { PictureSource, SourceMap } from '../sources/index.ts'
import { drawPlanItem } from './draw-clip.ts'
import { drawGroupItem } from './draw-group.ts'
import { drawCaption } from './draw-text.ts'
import { drawTransition } from './draw-transition.ts'
import { WHOLE, wholeSizeOf } from './placed-picture.ts'
import { type FrameDrawing, type Surface, surfaceOf, withTextureChain } from './surface.ts'

/** The picture's window stands where it lies in the whole source, scaled to cover the display. */
function drawCover(
  drawing: FrameDrawing,
  { target, units }: Surface,
  picture: PictureSource,
): void {
  const { compositor, display } = drawing
  const { window = WHOLE } = picture
  const whole = wholeSizeOf(picture)
  // The larger ratio wins, so no side is left uncovered. A whole source of 1000 × 500 on a 1000 ×
  // 1000 display is scaled by 2; a window over its right half has its centre at 500 + (0.75 - 0.5)
  // × 1000 × 2 = 1000, half of it beyond the display's edge.
  const scale = Math.max(display.width / whole.width, display.height / whole.height)
  withTextureChain(compositor, requestPicture(compositor, picture), ({ current }) =>
    drawClipGeometry(
      compositor,
      current,
      {},
      {
        target,
        units,
        x: display.width / 2 + (window.x + window.width / 2 - 0.5) * whole.width * scale,
        y: display.height / 2 + (window.y + window.height / 2 - 0.5) * whole.height * scale,
        width: picture.width * scale,
        height: picture.height * scale,
      },
    ),
  )
}

function drawBackdrop(drawing: FrameDrawing, surface: Surface, backdrop: PlanBackdrop): void {
  const { compositor, sources, display } = drawing
  if (backdrop.kind === 'paint') {
    const { target, units } = surface
    const options = { ...displayBoxOf(display), target, units }
    return drawPaint(compositor, backdrop.paint, backdrop.palette, options)
  }
  // Both remaining kinds need a picture from the source map, and a missing one stops the frame. A
  // cover is drawn directly, while the blurred kind is planned as a clip and takes the usual way
  // of clips.
  const { key } = backdrop.kind === 'cover' ? backdrop.source : backdrop.of.source!
  const picture = sources.get(key)
  if (picture?.kind !== 'picture') throw new Error(`Missing backdrop source for ${key}`)
  if (backdrop.kind === 'cover') drawCover(drawing, surface, picture)
  else drawPlanItem(drawing, surface, planBlurredBackdrop(backdrop, picture, display))
}

function drawAdjustment(
  drawing: FrameDrawing,
  surface: Surface,
  { effect, effectSeconds, overlay }: PlannedAdjustment,
  background: FramePlan['background'],
): void {
  const { compositor, display } = drawing
  const { target: output, units } = surface
  // Rounded up to whole pixels: a padding of 10 at 1.5 units gives 15. On an output 300 wide the
  // window then starts at -0.05 and is 1.1 wide, so the copy keeps the scale of the output.
  const padding = Math.ceil(effect.padding * units)
  const width = output.width + 2 * padding
  const height = output.height + 2 * padding
  // The edge is repeated into the padding: a blur would draw an empty one in as a dark rim.
  const sourceWindow = {
    x: -padding / output.width,
    y: -padding / output.height,
    width: width / output.width,
    height: height / output.height,
  }
  // The effect works on a copy, because the output itself is cleared and drawn into below.
  const handle = renderComposite(compositor, width, height, (target) =>
    drawQuad(compositor, output, { target, sourceWindow, blend: false }),
  )
  withTextureChain(compositor, { handle, owned: true }, (chain) => {
    chain.replace(
      applyEffectChain(
        compositor,
        compositor.shaderCatalogue,
        chain.current,
        effect.shader.type,
        effect.sliders,
        effectSeconds,
        display,
        { x: -padding, y: -padding, width, height },
        units,
      ),
    )
    // Cleared only when the effect is finished, so that its result replaces the earlier picture
    // instead of lying over it. The quad keeps the padded size; fitting it to the output would
    // shrink the picture.
    clearTexture(compositor, output, background)
    drawQuad(compositor, chain.current, { target: output, width, height })
  })
  // Comes after the effect and is therefore not altered by it.
  if (overlay) drawPlanItem(drawing, surface, overlay)
}

function drawItem(drawing: FrameDrawing, surface: Surface, item: PlanItem, plan: FramePlan): void {
  switch (item.kind) {
    case 'clip':
      return drawPlanItem(drawing, surface, item)
    case 'group':
      return drawGroupItem(drawing, surface, item)
    case 'adjustment':
      // Acts on whatever the items before it have left in the target, so moving it within the plan
      // changes what it affects.
      return drawAdjustment(drawing, surface, item, plan.background)
    case 'transition':
      return drawTransition(drawing, surface, item)
    case 'captions':
      for (const caption of item.captions) drawCaption(drawing, surface, caption, plan.timeTicks)
  }
}

type FrameToDraw = {
  project: Pick<Composition, 'display'>
  runtime: Compositor
  plan: FramePlan
  /** One for every demand of the plan. */
  sources: SourceMap
  /** The display at the plan's render scale. It is left with its top row last. */
  output: CompositorTexture
}

/** To be called inside a visual pass. */
export function drawFramePlan({ project, runtime, plan, sources, output }: FrameToDraw): void {
  const { display } = project
  // Text is rasterised at the scale of the output, so that its pixels match those of the surface.
  const drawing = { compositor: runtime, sources, display, textScale: plan.renderScale }
  const surface = surfaceOf(output, plan.renderScale)
  clearTexture(runtime, output, plan.background)
  for (const backdrop of plan.backdrops) drawBackdrop(drawing, surface, backdrop)
  for (const item of plan.items) drawItem(drawing, surface, item, plan)
}
