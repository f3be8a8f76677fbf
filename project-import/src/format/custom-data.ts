import { isCustomDataEntry } from '../issues/index.ts'
import type { LegacyCustomData } from './records/clips.ts'

export function customDataEntries(customData: unknown): LegacyCustomData {
  return Array.isArray(customData) ? customData.filter(isCustomDataEntry) : []
}

export function customDataValue(owner: { customData?: unknown }, key: string): unknown {
  if (!Array.isArray(owner.customData)) return undefined
  return owner.customData.find((entry) => isCustomDataEntry(entry) && entry[0] === key)?.[1]
}

/** A clip that only carries the overlay of an effect, or the overlay or sound of a transition. */
export function isCompanionClip(clip: { customData?: unknown }): boolean {
  return ['isEffectOverlayClip', 'isTransitionOverlayClip', 'isTransitionClip'].some(
    (key) => customDataValue(clip, key) === true,
  )
}
