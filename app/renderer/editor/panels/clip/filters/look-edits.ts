/*
 * Finds the clips that a change of look concerns and builds one project edit for them. Callers
 * reduce their targets to ids and give `lookEdit` a function, which computes the new value from
 * each clip as it is when the edit runs. A result of undefined means no look at all.
 */
import {
  allLayers,
  type ColorAdjustments,
  type Composition,
  type FramedClip,
  isFramedClip,
  mapClipsDeep,
  mapLayers,
  type ProjectEdit,
  walkItems,
} from '@kavrix/editor-document'

import { clipAssetId } from '../../../canvas/views/index.ts'
import { editOf } from '../../../host/index.ts'

export const COLOUR_SLIDERS = ['exposure', 'temperature', 'tint', 'contrast', 'saturation'] as const

const NEUTRAL_COLOUR_ADJUSTMENTS: ColorAdjustments = {
  exposure: 0,
  temperature: 0,
  tint: 0,
  contrast: 0,
  saturation: 0,
  blackPoint: 0,
  whitePoint: 1,
}

export function framedClipsOf(project: Composition): FramedClip[] {
  return allLayers(project).flatMap(({ clips }) =>
    Array.from(walkItems(clips), ({ item }) => item).filter(isFramedClip),
  )
}

/** Adjustments follow the medium: they reach every clip of it that is adjusted already. */
export function colourTargetsOf(project: Composition, clip: FramedClip): FramedClip[] {
  const assetId = clipAssetId(clip)
  const others = framedClipsOf(project).filter(
    (other) => other.id !== clip.id && other.colorAdjustments && clipAssetId(other) === assetId,
  )
  return [clip, ...others]
}

export function withColourAdjustment(
  clip: FramedClip,
  key: (typeof COLOUR_SLIDERS)[number],
  value: number,
): ColorAdjustments | undefined {
  const adjusted = { ...(clip.colorAdjustments ?? NEUTRAL_COLOUR_ADJUSTMENTS), [key]: value }
  // With exposure at 0 but temperature at 0.5 the adjustments stay; with all five at 0 they go,
  // whatever the black and white points are.
  return COLOUR_SLIDERS.every((slider) => adjusted[slider] === 0) ? undefined : adjusted
}

/** One pass over the rows: an edit for each of a thousand cuts would not keep up with a slider. */
export function lookEdit<Field extends 'colorAdjustments' | 'lut'>(
  targetIds: ReadonlySet<string>,
  field: Field,
  valueOf: (clip: FramedClip) => FramedClip[Field],
): ProjectEdit {
  return editOf((project) =>
    mapLayers(project, (layer) => ({
      ...layer,
      clips: mapClipsDeep(layer.clips, (item) => {
        if (!targetIds.has(item.id) || !isFramedClip(item)) return [item]
        // Checked only for targets, so a locked row without any does no harm. The throw ends the
        // whole pass before a changed project is returned.
        if (layer.locked) throw new Error('Layer is locked')
        const changed = { ...item, [field]: valueOf(item) }
        // Removes the key itself, so that a reset clip equals one that was never changed.
        if (changed[field] === undefined) delete changed[field]
        return [changed]
      }),
    })),
  )
}

export function idsOf(clips: readonly FramedClip[]): ReadonlySet<string> {
  return new Set(clips.map(({ id }) => id))
}
