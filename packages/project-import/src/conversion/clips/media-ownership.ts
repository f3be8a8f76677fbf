/*
 * Ties converted media to the shared conversion state: it marks assets as used, gives items their
 * backdrops, registers layout owners and stores the sounds of transitions. The backdrops, layouts
 * and transition overlays are looked up here, so the steps that fill them have to run first.
 */
import type { AudioClip } from '@kavrix/editor-document'

import { customDataValue, ImportReadError } from '../../saved-values.ts'
import type { ClipSource } from './clip-source.ts'
import type { ConvertedMedia } from './media-clip.ts'

/** Notes the item's asset as used, and gives the item the backdrop and layout that it owns. */
export function adoptMediaItem(
  { state, id, path, report, note }: ClipSource,
  { item, assetId }: ConvertedMedia,
): ConvertedMedia['item'] {
  state.usedMediaIds.add(assetId)
  const backdrop = state.backdrops.get(id)
  if (backdrop && item.kind !== 'audio') {
    item.backdrop = backdrop
  } else if (backdrop) {
    report({
      code: 'invalid-scene-background',
      path: `${path}.customData.sceneBackground`,
      message: 'An audio clip cannot own a scene backdrop; backdrop omitted',
      details: { ownerId: id },
    })
  }

  if (!state.layoutAudit.layouts.has(id)) return item
  if (item.kind === 'audio' || item.kind === 'lottie') {
    note('layout-owner-kind', '', `A ${item.kind} clip cannot own layout cells; layout omitted`)
    state.layoutAudit.layouts.delete(id)
  } else {
    // The map holds the same object that is returned, so a later change through either one shows
    // in both.
    state.layoutOwners.set(id, item)
  }
  return item
}

export function keepTransitionSound({ state, id, clip, row }: ClipSource, item: AudioClip): void {
  const transitionId = customDataValue(clip, 'transitionInstanceId')
  const overlay = state.transitionOverlays.get(transitionId)
  const windowStart = state.transitionOverlayStarts.get(id)
  if (overlay?.kind !== 'video' || windowStart === undefined) {
    throw new ImportReadError('Missing validated transition companion ownership')
  }
  const { audio, startTicks, durationTicks, contentInTicks, speed, preservePitch } = item
  // Clip and row gain multiply, so 0.5 on a row at 0.8 gives 0.4, and muting either one mutes the
  // sound. The offset is negative when the sound starts before the window.
  state.transitionSounds.set(transitionId, {
    ...audio,
    assetId: overlay.assetId,
    gain: (audio.gain ?? 1) * row.gain,
    muted: audio.muted || row.muted,
    offsetTicks: startTicks - windowStart,
    durationTicks,
    contentInTicks,
    speed,
    preservePitch,
  })
}
