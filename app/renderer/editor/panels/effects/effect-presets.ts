/*
 * Turns an effect preset into a scene effect and writes it into the project, either as a clip's
 * own effect or as an item on a row. Both async entry points first import the preset's overlay
 * video, if it has one, then convert the preset, apply a single edit and report what the
 * conversion found. The conversion needs the id of the item that will carry the effect, because
 * the imported overlay is filed under a key built from that id.
 */
import {
  findClipOnLayers,
  isVisualClip,
  mediaFromUrl,
  placeItem,
  setClipEffects,
} from '@kavrix/editor-document'
import { EFFECT_PRESETS } from '@kavrix/engine/presets'
import { convertSceneEffect } from '@kavrix/project-import'

import { observedTicksOf } from '../../canvas/interaction/index.ts'
import { editOf, type EditorHost, newestProjectOf, singleSelectedItem } from '../../host/index.ts'
import { convertPreset, type EffectPresetItem, reportPresetFindings } from '../presets/index.ts'
import { effectTargetOf, targetEffectEdit } from './effect-target.ts'
import { rowEffectPlaceOf } from './row-effect-place.ts'

async function importEffectOverlay(host: EditorHost, { overlayUrl, name }: EffectPresetItem) {
  return overlayUrl ? host.media.import(mediaFromUrl(overlayUrl, 'video', name)) : undefined
}

/**
 * A shader type that `EFFECT_PRESETS` does not list, or lists without a `libraryEffectId`, serves
 * as the effect id itself. The overlay map holds one entry at most: item `a` with overlay URL `u`
 * gives the key `a:u`, and with no imported overlay the map is empty.
 */
export function effectFromPreset(preset: EffectPresetItem, itemId: string, overlayId?: string) {
  const { id, name, shaderType, overlayUrl, overlayBlendMode, overlayFit } = preset
  const builtIn = EFFECT_PRESETS.find((effect) => effect.id === shaderType)
  const { result: effect, findings } = convertPreset((report) =>
    convertSceneEffect(
      { effectId: builtIn?.libraryEffectId ?? shaderType },
      {
        sceneEffectId: shaderType,
        sliderValues: preset.parameters,
        presetId: id,
        presetName: name,
        ...(overlayUrl && { overlayUrl, overlayBlendMode, overlayFit }),
      },
      { id: itemId },
      1,
      `effect preset ${id}`,
      report,
      new Map(overlayId === undefined ? [] : [[`${itemId}:${overlayUrl}`, overlayId]]),
    ),
  )
  return { effect, findings }
}

/** The preset becomes the clip's only effect, over all of its length. */
export async function applyEffectPresetToClip(
  host: EditorHost,
  preset: EffectPresetItem,
  clipId: string,
): Promise<void> {
  const overlayId = await importEffectOverlay(host, preset)
  const { effect, findings } = effectFromPreset(preset, clipId, overlayId)
  host.apply(
    editOf((project) => {
      // Looked up inside the edit, after the import has been awaited, so a clip removed in the
      // meantime ends in the error below.
      const clip = findClipOnLayers(project, clipId)?.item
      if (!clip || !isVisualClip(clip)) {
        throw new Error(`An effect goes on a visual clip, not ${clipId}`)
      }
      // A missing or zero speed counts as 1. The window is measured in the clip's content, not on
      // the timeline: 1000 ticks at speed 2 from content tick 500 give a window of 500 to 2500.
      const speed = ('speed' in clip && clip.speed) || 1
      const fromTicks = clip.contentInTicks
      const toTicks = fromTicks + Math.round(clip.durationTicks * speed)
      return setClipEffects(project, clipId, [{ effect, fromTicks, toTicks }])
    }),
  )
  host.select({ kind: 'items', ids: [clipId] })
  reportPresetFindings(preset.name, findings)
}

function placeEffectPreset(host: EditorHost, preset: EffectPresetItem, overlayId?: string) {
  // Selection, project and playhead are read here, after the import, and not as they were at the
  // click.
  const selectedRowId = singleSelectedItem(host)?.layer.id
  const place = rowEffectPlaceOf(newestProjectOf(host), selectedRowId, observedTicksOf(host.editor))
  if (!place) return false
  const { placement, ...span } = place
  // Made up front because the conversion, the placed item and the selection must share one id.
  const id = crypto.randomUUID()
  const { effect, findings } = effectFromPreset(preset, id, overlayId)
  host.apply((project) =>
    placeItem(project, placement, { kind: 'effect', id, contentInTicks: 0, ...span, effect }),
  )
  host.select({ kind: 'items', ids: [id] })
  reportPresetFindings(preset.name, findings)
  return true
}

/** Replaces the selected effect, or adds one at the playhead. False when there is no room. */
export async function chooseEffectPreset(
  host: EditorHost,
  preset: EffectPresetItem,
): Promise<boolean> {
  // Taken before the wait, so a selection changed during the import does not redirect the
  // replacement to another item.
  const target = effectTargetOf(host)
  const overlayId = await importEffectOverlay(host, preset)
  if (!target) return placeEffectPreset(host, preset, overlayId)
  const { effect, findings } = effectFromPreset(preset, target.itemId, overlayId)
  host.apply(targetEffectEdit(target, effect))
  reportPresetFindings(preset.name, findings)
  return true
}
