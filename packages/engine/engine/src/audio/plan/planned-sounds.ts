import { timeIndexOf } from '@kavrix/editor-document'
import type { Tick, TimeIndex } from '@kavrix/editor-document'

import type { AudioPlan, AudioPlanItem } from './audio-plan.ts'

/** Where a playback finds the sounds of its plan, at every frame and among thousands. */
export type PlannedSounds = {
  byId: ReadonlyMap<string, AudioPlanItem>
  /** Those placed in a stretch of the timeline. */
  during: TimeIndex<AudioPlanItem>
  /** When sounds start, sorted. */
  starts: readonly Tick[]
}

const soundsOfPlans = new WeakMap<AudioPlan, PlannedSounds>()

const indexSounds = ({ items }: AudioPlan): PlannedSounds => {
  const byId = new Map<string, AudioPlanItem>()
  for (const item of items) {
    if (byId.has(item.id)) throw new Error(`Audio plan contains duplicate item id ${item.id}`)
    byId.set(item.id, item)
  }
  return {
    byId,
    during: timeIndexOf(items, ({ timelineStartTicks, durationTicks }) => ({
      fromTicks: timelineStartTicks,
      toTicks: timelineStartTicks + durationTicks,
    })),
    starts: items.map(({ timelineStartTicks }) => timelineStartTicks).sort((a, b) => a - b),
  }
}

/** A plan never changes, so it is looked through once. */
export const plannedSoundsOf = (plan: AudioPlan): PlannedSounds => {
  const sounds = soundsOfPlans.get(plan) ?? indexSounds(plan)
  soundsOfPlans.set(plan, sounds)
  return sounds
}
