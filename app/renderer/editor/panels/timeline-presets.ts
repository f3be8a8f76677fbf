import type { TimelinePresets } from '../timeline/state/index.ts'
import { applyEffectPresetToClip } from './effects/index.ts'
import { EffectPresetItem, TransitionPresetItem } from './presets/index.ts'
import { applyTransitionPresetAtCut, isTransitionApplyToAll } from './transitions/index.ts'

/** What happens when a tile of the effects or the transitions is dropped on the timeline. */
export const timelinePresets: TimelinePresets = {
  dropEffect: (host, data, clipId) =>
    host.run(() => applyEffectPresetToClip(host, EffectPresetItem.parse(JSON.parse(data)), clipId)),
  dropTransition: (host, data, clipId) =>
    host.run(() =>
      applyTransitionPresetAtCut(host, TransitionPresetItem.parse(JSON.parse(data)), clipId),
    ),
  isTransitionApplyToAll,
}
