/*
 * Turns catalogue records into the flat preset objects that panels show and drags carry. One
 * shared conversion fills the common fields, then effects and transitions each add what their
 * payload holds. The schemas describe the same shapes as the types derived from them, so a preset
 * that comes back as text can be checked against them.
 */
import { objectOrEmpty } from '@kavrix/engine/catalogue'
import type { CatalogItem } from '@kavrix/service-records'
import { z } from 'zod/mini'

import { orientationOfFormat } from '../catalog/index.ts'

const BLEND_MODES = ['NORMAL', 'MULTIPLY', 'SCREEN', 'ADD'] as const
const OVERLAY_FITS = ['LOOP', 'STRETCH'] as const

// These are schemas because a preset also arrives as the text of a drag, which anybody can start.
const PresetItem = z.object({
  id: z.string(),
  name: z.string(),
  shaderType: z.string(),
  categories: z.nullable(z.array(z.string())),
  orientation: z.nullable(z.enum(['HORIZONTAL', 'VERTICAL'])),
  overlayUrl: z.nullable(z.string()),
  thumbnailPreviewUrl: z.string(),
  videoPreviewUrl: z.string(),
  parameters: z.record(z.string(), z.unknown()),
})
export type PresetItem = z.infer<typeof PresetItem>

export const EffectPresetItem = z.extend(PresetItem, {
  /** Null shows every slider. */
  visibleParameters: z.nullable(z.array(z.string())),
  overlayBlendMode: z.nullable(z.enum(BLEND_MODES)),
  overlayFit: z.nullable(z.enum(OVERLAY_FITS)),
})
export type EffectPresetItem = z.infer<typeof EffectPresetItem>

export const TransitionPresetItem = PresetItem
export type TransitionPresetItem = PresetItem

/**
 * A value that is not a string becomes '', which matches no blend mode or fit and counts as absent
 * for a transition.
 */
const upperCaseOf = (value: unknown) => (typeof value === 'string' ? value.toUpperCase() : '')

function presetItemOf({ itemId, name, facets, variant, payload }: CatalogItem): PresetItem {
  // For other file types the file is not taken as an overlay, and overlayUrl stays null.
  const hasOverlay = variant.fileType === 'video' || variant.fileType === 'lottie'
  return {
    id: itemId,
    name,
    shaderType: String(payload.shaderType),
    categories: facets.category ?? null,
    orientation: orientationOfFormat(variant.format),
    overlayUrl: (hasOverlay && variant.fileUrl) || null,
    thumbnailPreviewUrl: variant.thumbnailUrl ?? '',
    videoPreviewUrl: variant.previewUrl ?? '',
    parameters: objectOrEmpty(payload.parameters),
  }
}

/**
 * Reads mode and fit without regard to case: 'screen' becomes 'SCREEN', while an unknown word
 * becomes null. An empty visibleParameters array stays empty, which differs from null.
 */
export function effectPresetItemOf(item: CatalogItem): EffectPresetItem {
  const { visibleParameters, overlayBlendMode, overlayFit } = item.payload
  return {
    ...presetItemOf(item),
    visibleParameters: Array.isArray(visibleParameters) ? visibleParameters.map(String) : null,
    overlayBlendMode: BLEND_MODES.find((mode) => mode === upperCaseOf(overlayBlendMode)) ?? null,
    overlayFit: OVERLAY_FITS.find((fit) => fit === upperCaseOf(overlayFit)) ?? null,
  }
}

/**
 * Moves the payload's own transition settings in among the parameters, where they win over entries
 * of the same name. A defaultDurationMs of 600 becomes a defaultDuration of 0.6 seconds; a missing
 * or zero value adds no key, so an entry already in parameters stands.
 */
export function transitionPresetItemOf(item: CatalogItem): TransitionPresetItem {
  const { defaultDurationMs, palette, authoringPalette } = item.payload
  const overlayBlendMode = upperCaseOf(item.payload.overlayBlendMode)
  const preset = presetItemOf(item)
  return {
    ...preset,
    parameters: {
      ...preset.parameters,
      ...(defaultDurationMs ? { defaultDuration: Number(defaultDurationMs) / 1000 } : {}),
      ...(palette ? { palette } : {}),
      ...(authoringPalette ? { authoringPalette } : {}),
      ...(overlayBlendMode ? { overlayBlendMode } : {}),
    },
  }
}
