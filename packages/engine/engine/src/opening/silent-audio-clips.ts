/*
 * Walks the items of all layers, those above the captions included, and reports each heard clip
 * whose opened video has no audio track.
 */
import { isHeardClip, walkItems } from '@kavrix/editor-document'
import type { Composition } from '@kavrix/editor-document'

import { isOpenedVideo } from './opened-media.ts'
import type { OpenedMedia } from './opened-media.ts'

export type SilentAudioClip = { code: 'no-audio-track'; assetId: string; itemId: string }

/** Clips that are to sound but whose video has no sound. */
export const findSilentAudioClips = (
  { timeline }: Composition,
  media: ReadonlyMap<string, OpenedMedia>,
): SilentAudioClip[] => {
  const silent: SilentAudioClip[] = []
  for (const { clips } of [...timeline.layers, ...(timeline.layersAboveCaptions ?? [])]) {
    for (const { item } of walkItems(clips)) {
      if (!isHeardClip(item)) continue
      const assetId = item.audio?.assetId
      const opened = assetId === undefined ? undefined : media.get(assetId)
      // Media that did not open are passed over here, as are assets of other kinds, so a result
      // always names an opened video.
      if (!opened || !isOpenedVideo(opened) || opened.audio) continue
      silent.push({ code: 'no-audio-track', assetId: opened.assetId, itemId: item.id })
    }
  }
  return silent
}
