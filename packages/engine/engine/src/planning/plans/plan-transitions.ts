/*
 * Finds the transitions under way at a given time and plans their two clips, shader and overlay.
 * transitionsAt works out each window, which planTransition uses for progress and
 * planTransitionOverlay as the overlay's span. Both clips are planned in "edge" mode, so they can
 * be shown beyond their own spans. Their placements are then split by owner: those with one become
 * the two sides, the others go into the cells.
 */
import {
  isVisualClip,
  type RowMoment,
  type Tick,
  type Transition,
  type TransitionShader,
  type VisualClip,
} from '@kavrix/editor-document'

import type { PlannedClip, PlannedTransition } from './frame-plan.ts'
import { keepingPlacements } from './placements.ts'
import { planClipItem } from './plan-clip.ts'
import { planOverlay } from './plan-overlay.ts'
import { type ItemScope, type PlanningContext, sourceKey } from './planning-context.ts'
import { displayBoxOf } from './scales.ts'

/** A transition under way; both ends of its window belong to it. */
export type RunningTransition = {
  from: VisualClip
  to: VisualClip
  transition: Transition
  startTicks: Tick
  durationTicks: Tick
}

/**
 * A clip from 1000 lasting 500 with 100 ticks before the cut starts its transition at 1400.
 */
export const transitionStartOf = (clip: VisualClip): Tick | undefined =>
  clip.transitionOut && clip.startTicks + clip.durationTicks - clip.transitionOut.beforeTicks

export function transitionsAt(moments: readonly RowMoment[], ticks: Tick): RunningTransition[] {
  const running: RunningTransition[] = []
  for (const { item: from, next: to } of moments) {
    if (!isVisualClip(from) || !from.transitionOut || !to || !isVisualClip(to)) continue
    const transition = from.transitionOut
    const startTicks = transitionStartOf(from)!
    const durationTicks = transition.beforeTicks + transition.afterTicks
    const endTicks = startTicks + durationTicks
    // Skipping empty windows also keeps planTransition from dividing by zero.
    if (durationTicks <= 0 || ticks < startTicks || ticks > endTicks) continue
    // Both ends are inclusive, so windows 1400 to 1600 and 1600 to 1800 would both claim tick
    // 1600; the earlier one gives way.
    const isTakenOver = ticks === endTicks && ticks === transitionStartOf(to)
    if (!isTakenOver) running.push({ from, to, transition, startTicks, durationTicks })
  }
  return running
}

/**
 * The end is exclusive, unlike that of a transition's window, so a clip of 500 ticks is inside at
 * 499 but not at 500.
 */
export const isInsideOwnSpan = ({ clip, elapsedTicks }: PlannedClip): boolean =>
  clip !== undefined && elapsedTicks >= 0 && elapsedTicks < clip.durationTicks

const shaderOf = ({ type, ...parameters }: TransitionShader): PlannedTransition['shader'] => ({
  type,
  parameters,
})

export function planTransition(
  context: PlanningContext,
  { from, to, transition: { shader }, startTicks, durationTicks }: RunningTransition,
  layerId: string,
  scope: ItemScope,
): PlannedTransition {
  const outgoing = planClipItem(context, from, from.startTicks, scope, 'edge')
  const incoming = planClipItem(context, to, to.startTicks, scope, 'edge')
  if (shader) context.shaders.transitions.add(shader.type)
  // Progress reaches both 0 and 1: at tick 1450 in a window from 1400 to 1600 it is 0.25.
  return {
    kind: 'transition',
    layerId,
    from: keepingPlacements(outgoing, ({ owner }) => owner),
    to: keepingPlacements(incoming, ({ owner }) => owner),
    cells: [outgoing, incoming]
      .filter(isInsideOwnSpan)
      .map((side) => keepingPlacements(side, ({ owner }) => !owner)),
    progress: (context.timeTicks - startTicks) / durationTicks,
    shader: shader && shaderOf(shader),
  }
}

/** The overlay plays exactly once over the transition's window. */
export function planTransitionOverlay(
  context: PlanningContext,
  { from: { id }, transition: { overlay }, startTicks, durationTicks }: RunningTransition,
  factor: number,
): PlannedClip | undefined {
  if (!overlay) return undefined
  // The fields after the spread win over the overlay's own. The role in the key keeps it apart
  // from the key made from the clip's id alone.
  const use = {
    ...overlay,
    key: sourceKey(id, 'transition-overlay'),
    id,
    mode: 'stretch' as const,
    startTicks,
    durationTicks,
    palette: overlay.kind === 'lottie' ? overlay.palette?.slots : undefined,
  }
  return planOverlay(context, use, displayBoxOf(context.project.display), factor)
}
