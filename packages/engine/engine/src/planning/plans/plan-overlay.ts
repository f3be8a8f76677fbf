/*
 * Plans an overlay as a clip without effects, tables or overlays of its own that fills the given
 * box. Both clip effects and row effects use it. The caller gives the key, asset, start and
 * duration, and planOverlay adds the placement, timing and view.
 */
import type { BlendMode, Transform } from '@kavrix/editor-document'

import { ownerPlacement } from './clip-pose.ts'
import type { PlannedClip } from './frame-plan.ts'
import { planSource, type SourceUse } from './plan-source.ts'
import type { PlanningContext } from './planning-context.ts'
import { drawnScaleOfPlacements, sourceWindowOfPlacements } from './scales.ts'

type Overlay = Omit<SourceUse, 'contentInTicks' | 'wrap' | 'viewOf'> & { blend?: BlendMode }

/** A video or an animation that covers a box for as long as an effect or a transition lasts. */
export function planOverlay(
  context: PlanningContext,
  overlay: Overlay,
  box: Transform,
  factor: number,
): PlannedClip {
  const { id, blend, startTicks, palette } = overlay
  const placement = ownerPlacement(box)
  const placements = [placement]
  // An overlay is not trimmed or sped up here, so its content time is simply the time since its
  // start.
  const elapsedTicks = context.timeTicks - startTicks
  return {
    kind: 'clip',
    id,
    placements,
    fit: 'cover',
    blend,
    effects: [],
    padding: 0,
    effectSeconds: 0,
    tables: [],
    overlays: [],
    startTicks,
    contentTicks: elapsedTicks,
    elapsedTicks,
    palette,
    source: planSource(context, {
      ...overlay,
      contentInTicks: 0,
      wrap: 'clamp',
      // Covering the box may crop the source, so its size decides both the scale and the part that
      // is needed.
      viewOf: (size) => ({
        scale: drawnScaleOfPlacements(placements, placement.pose, 'cover', size, factor),
        window: sourceWindowOfPlacements(placements, 'cover', size),
      }),
    }),
  }
}
