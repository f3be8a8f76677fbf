import {
  type Composition,
  type FramedClip,
  isFramedClip,
  mainLayerOf,
  rowMomentsAt,
} from '@kavrix/editor-document'

import { observedTicksOf, useSessionValue } from '../../canvas/interaction/index.ts'
import { clipAssetId, type PictureSize, pictureSizeOf } from '../../canvas/views/index.ts'
import type { EditorHost } from '../../host/index.ts'

/** The framing tools work on the main row alone. */
export function isFramingLocked(project: Composition): boolean {
  return mainLayerOf(project)?.locked === true
}

export function mainRowFramedClips(project: Composition): FramedClip[] {
  return (mainLayerOf(project)?.clips ?? []).filter(isFramedClip)
}

/**
 * The clip that the framing tools work on: the selected one, else the one under the playhead. Asked
 * for at every frame while playing.
 */
export function framedClipAt({ project, selection, editor }: EditorHost): FramedClip | undefined {
  const row = mainLayerOf(project)
  if (!row) return undefined
  const ids = selection.kind === 'items' ? selection.ids : []
  const selected = ids.length === 1 ? row.clips.find(({ id }) => id === ids[0]) : undefined
  if (selected && isFramedClip(selected)) return selected
  const ticks = observedTicksOf(editor)
  return rowMomentsAt(row, ticks)
    .map(({ item }) => item)
    .filter(isFramedClip)
    .find(
      ({ startTicks, durationTicks }) => startTicks <= ticks && ticks < startTicks + durationTicks,
    )
}

export function useFramedClip(host: EditorHost): FramedClip | undefined {
  return useSessionValue(host.editor, () => framedClipAt(host))
}

/** A selected clip is framed also while the playhead is elsewhere. */
export function useIsOnScreen({ editor }: EditorHost, clip: FramedClip | undefined): boolean {
  return useSessionValue(editor, () => {
    const elapsed = observedTicksOf(editor) - (clip?.startTicks ?? 0)
    return elapsed >= 0 && elapsed < (clip?.durationTicks ?? 0)
  })
}

export function openedPictureOf(
  { editor }: Pick<EditorHost, 'editor'>,
  clip: FramedClip,
): PictureSize | undefined {
  const media = editor?.getMedia().get(clipAssetId(clip))
  return media && pictureSizeOf(media)
}

export function framingPictureOf(host: Pick<EditorHost, 'editor'>, clip: FramedClip): PictureSize {
  const picture = openedPictureOf(host, clip)
  if (!picture) throw new Error(`The media of clip ${clip.id} is not open, so it cannot be framed`)
  return picture
}
