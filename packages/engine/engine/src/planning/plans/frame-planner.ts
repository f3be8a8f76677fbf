/*
 * Makes frame plans on request, keeps them by time, and searches forward for frames that need
 * something new. The searches do not plan every frame: when the planner is created, the times at
 * which sources start are collected, rounded up to frames and sorted, and the searches jump along
 * that list. Plans found by a search land in the same cache as those asked for directly, until
 * they are forgotten.
 */
import {
  allLayers,
  captionSpanOf,
  type Composition,
  compositionDurationTicks,
  countUpTo,
  frameDurationTicks,
  isVisualClip,
  type Tick,
  walkItems,
} from '@kavrix/editor-document'

import type { FramePlan } from './frame-plan.ts'
import { timelineTicksOf } from './plan-clip.ts'
import { planFrame } from './plan-frame.ts'
import { transitionStartOf } from './plan-transitions.ts'
import type { MediaMap } from './project-media.ts'
import type { SourceDemand } from './source-demand.ts'
import type { MeasureText } from './text-input.ts'

/** The plans of one project, each made once, and the way to those that need something new. */
export type FramePlanner = {
  at(ticks: Tick): FramePlan
  /** The first later plan with such a demand, up to a last time. */
  nextFrame(
    ticks: Tick,
    predicate: (demand: SourceDemand) => boolean,
    lastTicks?: Tick,
  ): FramePlan | undefined
  /** The plan of the next time at which a source starts, up to a last time. */
  nextStart(ticks: Tick, lastTicks?: Tick): FramePlan | undefined
  forget(beforeTicks: Tick): void
}

/**
 * Times come out unordered, possibly repeated and between frames; the caller sorts that out.
 */
function* sourceStartsOf(project: Composition): Generator<Tick> {
  for (const { clips } of allLayers(project)) {
    for (const { item, startTicks, fromTicks } of walkItems(clips)) {
      yield fromTicks
      if (!isVisualClip(item)) continue
      for (const window of item.effects ?? []) {
        yield timelineTicksOf(item, startTicks, window.fromTicks)
      }
      if (item.kind === 'video' && item.captioned && project.captions) {
        yield timelineTicksOf(item, startTicks, captionSpanOf(project.captions, item).fromTicks)
      }
    }
    for (const clip of clips) {
      if (isVisualClip(clip) && clip.transitionOut) yield transitionStartOf(clip)!
    }
  }
}

function changePointsOf(project: Composition, frameTicks: Tick, endTicks: Tick): Tick[] {
  // A start between two frames first shows on the later one: with 100 ticks per frame, 250 becomes
  // 300. The small tolerance keeps a rounding error just above 200 from being pushed to 300.
  const snapped = Array.from(
    sourceStartsOf(project),
    (ticks) => Math.ceil(ticks / frameTicks - 1e-9) * frameTicks,
  )
  return [...new Set(snapped)]
    .filter((ticks) => ticks >= 0 && ticks < endTicks)
    .sort((a, b) => a - b)
}

export function createFramePlanner(
  project: Composition,
  media: MediaMap,
  measureText?: MeasureText,
  screenScale = 1,
  endTicks: Tick = Infinity,
): FramePlanner {
  const frameTicks = frameDurationTicks(project.timeline.fps)
  const end = Math.min(endTicks, compositionDurationTicks(project))
  const changePoints = changePointsOf(project, frameTicks, end)
  // The point must be strictly later than the given time, or the loop in nextFrame would not
  // advance. Past the last point the index finds nothing and gives undefined.
  const changeAfter = (ticks: Tick): Tick | undefined =>
    changePoints[countUpTo(changePoints, ticks)]
  const plans = new Map<Tick, FramePlan>()
  const at = (ticks: Tick): FramePlan => {
    const plan = plans.get(ticks) ?? planFrame(project, media, ticks, measureText, screenScale)
    plans.set(ticks, plan)
    return plan
  }
  return {
    at,
    nextFrame(ticks, predicate, lastTicks = Infinity) {
      // Begins at the first frame strictly after the given time: with 100 ticks per frame, both
      // 200 and 250 lead on from there to 300. After that only change points are tried.
      let candidate: Tick | undefined = (Math.floor(ticks / frameTicks) + 1) * frameTicks
      while (candidate !== undefined && candidate < end && candidate <= lastTicks) {
        const plan = at(candidate)
        if (plan.demands.some(predicate)) return plan
        candidate = changeAfter(candidate)
      }
      return undefined
    },
    nextStart(ticks, lastTicks = Infinity) {
      const point = changeAfter(ticks)
      return point === undefined || point > lastTicks ? undefined : at(point)
    },
    forget(beforeTicks) {
      // A forgotten time is simply planned anew when it is asked for again.
      for (const ticks of plans.keys()) if (ticks < beforeTicks) plans.delete(ticks)
    },
  }
}
