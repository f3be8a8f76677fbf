/*
 * Converts one saved scene effect into the document's form. The shader comes either from a plain
 * filter, whose uniforms are taken over by name, or from an engine preset, whose slider values are
 * read or worked out. Overlay and animation are then looked up for that shader, and the document's
 * schema judges the whole at the end. An unknown effect or a refused whole gives `undefined`; a
 * lost overlay or a bad track is reported and costs only itself.
 */
import { Effect, type KeyframeTrack, readSavedKeyframes } from '@kavrix/editor-document'
import { HALO_EFFECT_DEFAULTS, uniformKeyOf } from '@kavrix/engine/catalogue'
import { EFFECT_PRESETS } from '@kavrix/engine/presets'

import { errorMessageOf, type ReportIssue } from '../issues/index.ts'
import {
  isFilledText,
  lowerCaseOr,
  ownValue,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'
import { readPresetSliders } from './preset-sliders.ts'
import { refusalOf, savedUniformsOf } from './uniforms.ts'

/** From `overlayKeyOf` to the asset that holds the overlay's video. */
export type OverlayAssets = ReadonlyMap<string, string>

/**
 * The clip is part of the key, so two clips with the same overlay address keep separate entries.
 * Whoever fills the map must build its keys with this function.
 */
export function overlayKeyOf(clipId: unknown, overlayUrl: string): string {
  return `${String(clipId)}:${overlayUrl}`
}

/** Filters without a preset: the document holds their uniforms, not sliders. */
const PLAIN_FILTER_DEFAULTS = new Map<unknown, object>([
  ['halo_effect', HALO_EFFECT_DEFAULTS],
  ['background_blur', { blur_radius: 30, direction: [1, 0] }],
])

/**
 * `values` holds uniforms for a plain filter and sliders for a preset. `isPlainFilter` is kept
 * because names of animated properties have to be translated for the former only.
 */
type Shader = { type: string; values: ReadonlyMap<string, unknown>; isPlainFilter: boolean }
type Owner = { clip: SavedRecord; path: string; report: ReportIssue }

export function convertSceneEffect(
  saved: SavedRecord,
  metadata: SavedRecord,
  clip: SavedRecord,
  speed: number,
  path: string,
  report: ReportIssue,
  overlayAssets: OverlayAssets,
): Effect | undefined {
  const owner = { clip, path, report }
  // Plain filters go first, so for them a `sceneEffectId` in the metadata has no say.
  const shader = plainFilterOf(saved) ?? readPresetShader(saved, metadata, owner)
  if (!shader) return undefined

  const overlay = readOverlay(metadata, shader, owner, overlayAssets)
  const animation = readSliderTracks(shader, speed, owner)
  // `type` is written after the values, so a saved uniform of that name cannot replace it.
  // Optional parts are left out altogether rather than set to `undefined`.
  const parsed = Effect.safeParse({
    shader: { ...Object.fromEntries(shader.values), type: shader.type },
    ...(typeof metadata.presetId === 'string' && { presetId: metadata.presetId }),
    ...(typeof metadata.presetName === 'string' && { label: metadata.presetName }),
    ...(overlay && { overlay }),
    ...(animation.size > 0 && { animation: Object.fromEntries(animation) }),
  })
  if (parsed.success) return parsed.data
  report({
    code: 'invalid-effect',
    path,
    message: `Invalid effect: ${refusalOf(parsed.error)}`,
    details: { clipId: clip.id, effectId: shader.type },
  })
  return undefined
}

/**
 * Saved uniforms go over a fresh copy of the defaults, under the document's names: `uRadius`
 * replaces `radius`, and what was not saved keeps its default. Values are not checked here, so a
 * wrong one is refused only by the schema.
 */
function plainFilterOf(saved: SavedRecord): Shader | undefined {
  const defaults = PLAIN_FILTER_DEFAULTS.get(saved.effectId)
  if (!defaults) return undefined
  const values = new Map<string, unknown>(Object.entries(defaults))
  for (const [name, value] of savedUniformsOf(saved)) values.set(uniformKeyOf(name), value)
  return { type: String(saved.effectId), values, isPlainFilter: true }
}

function readPresetShader(
  saved: SavedRecord,
  { sceneEffectId, sliderValues }: SavedRecord,
  { clip, path, report }: Owner,
): Shader | undefined {
  // An id in the metadata decides alone: if it matches no preset, the saved `effectId` is not
  // tried. Without one, the preset is found by its library id.
  const preset = EFFECT_PRESETS.find(({ id, libraryEffectId }) =>
    sceneEffectId ? id === sceneEffectId : libraryEffectId === saved.effectId,
  )
  if (!preset) {
    const effectId = sceneEffectId || saved.effectId
    const message = `Unknown scene effect ${String(effectId)}`
    report({ code: 'unknown-scene-effect', path, message, details: { clipId: clip.id, effectId } })
    return undefined
  }
  // A mismatch is only reported; the sliders that could be read still make a shader.
  const reportMismatch = (property: string, message: string) => {
    const details = { clipId: clip.id, effectId: preset.id, property }
    report({ code: 'scene-effect-property-mismatch', path, message, details })
  }
  const sliders = readPresetSliders(preset, sliderValues, savedUniformsOf(saved), reportMismatch)
  return { type: preset.id, values: new Map(Object.entries(sliders)), isPlainFilter: false }
}

function readOverlay(
  { overlayUrl, overlayBlendMode, overlayFit }: SavedRecord,
  shader: Shader,
  { clip, path, report }: Owner,
  overlayAssets: OverlayAssets,
): SavedRecord | undefined {
  // Having no overlay is normal and goes unreported, unlike an address without an asset.
  if (!isFilledText(overlayUrl)) return undefined
  const assetId = overlayAssets.get(overlayKeyOf(clip.id, overlayUrl))
  if (assetId !== undefined) {
    const blend = lowerCaseOr(overlayBlendMode, 'normal')
    return { assetId, blend, fit: lowerCaseOr(overlayFit, 'loop') }
  }
  report({
    code: 'effect-overlay-missing',
    path,
    message: 'Missing effect overlay media/ownership',
    details: { clipId: clip.id, effectId: shader.type },
  })
  return undefined
}

/**
 * Collects the animated sliders of this effect. The speed goes to the keyframe reader, which moves
 * keys into content time: at speed 2 a key at 1 s lands at 2 s.
 */
function readSliderTracks(
  shader: Shader,
  speed: number,
  { clip, path, report }: Owner,
): Map<string, KeyframeTrack> {
  // The closing colon keeps an effect type from matching a longer one that begins alike. From
  // `sceneEffect:blur:strength` the name `strength` remains.
  const prefix = `sceneEffect:${shader.type}:`
  const tracks = new Map<string, KeyframeTrack>()
  for (const { property, keyframes } of recordsOf(ownValue(clip.propertyAnimator, 'tracks'))) {
    if (typeof property !== 'string' || !property.startsWith(prefix)) continue
    // An empty track animates nothing and is passed over silently. Anything that is not a list
    // goes on to the reader.
    if (Array.isArray(keyframes) && keyframes.length === 0) continue
    const name = property.slice(prefix.length)
    const slider = shader.isPlainFilter ? uniformKeyOf(name) : name
    const refuse = (message: string) => {
      const details = { clipId: clip.id, effectId: shader.type, property }
      report({ code: 'invalid-effect-animation', path, message, details })
    }
    // The values hold the defaults too, so a slider can be animated without having a saved value.
    if (!shader.values.has(slider)) {
      refuse(`Unknown animated effect slider ${slider}`)
      continue
    }
    // The reader throws on keyframes it cannot take. Catching that for each track keeps the other
    // tracks and the effect itself.
    try {
      tracks.set(slider, readSavedKeyframes(keyframes, { speed }))
    } catch (error) {
      refuse(`${errorMessageOf(error)}; slider animation omitted`)
    }
  }
  return tracks
}
