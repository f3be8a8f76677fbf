/*
 * Reads transitions from a project and changes their length. `resizeTransition` sets the
 * transition of one clip, and `shareTransitionLength` then copies the length stored there to
 * others of the same preset. Both return a project, so the second can work on the result of the
 * first.
 */
import {
  type Composition,
  findClipOnLayers,
  isVisualClip,
  mainLayerOf,
  secondsToTicks,
  setTransition,
  type Transition,
} from '@kavrix/editor-document'

import { clamp } from '../time/index.ts'

const SHORTEST_HALF_SECONDS = 0.05
const LONGEST_HALF_SECONDS = 2.5

export function transitionOf(project: Composition, clipId: string): Transition | undefined {
  const item = findClipOnLayers(project, clipId)?.item
  return item && isVisualClip(item) ? item.transitionOut : undefined
}

/** Gives both halves one length, as far as the cut has room. */
export function resizeTransition(
  project: Composition,
  clipId: string,
  transition: Transition,
  halfSeconds: number,
): Composition {
  // The half is held between 0.05 and 2.5 s before it is converted, so a drag of 10 s still gives
  // 2.5.
  const half = secondsToTicks(clamp(halfSeconds, SHORTEST_HALF_SECONDS, LONGEST_HALF_SECONDS))
  return setTransition(project, clipId, { ...transition, beforeTicks: half, afterTicks: half })
}

/** Hands the length of one main-row transition to all others of its preset on that row. */
export function shareTransitionLength(project: Composition, clipId: string): Composition {
  const main = mainLayerOf(project)
  const resized = transitionOf(project, clipId)
  // A clip on another row, or one without a transition, has nothing to share.
  if (!resized || !main?.clips.some(({ id }) => id === clipId)) return project
  // The stored halves can differ; their mean keeps the total length: 20 and 30 ticks become 25
  // each.
  const half = Math.round((resized.beforeTicks + resized.afterTicks) / 2)
  return main.clips.reduce((changed, clip) => {
    const other = clip.id !== clipId && isVisualClip(clip) ? clip.transitionOut : undefined
    if (!other || other.presetId !== resized.presetId) return changed
    // Each change builds on the project from the step before, so earlier ones are kept.
    return setTransition(changed, clip.id, { ...other, beforeTicks: half, afterTicks: half })
  }, project)
}
