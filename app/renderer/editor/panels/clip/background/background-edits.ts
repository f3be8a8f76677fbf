/*
 * Reads and edits the backdrops of main-row clips and the one that the timeline shares. A clip's
 * own backdrop is handled before the shared one, and applying to all moves from the first kind to
 * the second.
 */
import {
  type Backdrop,
  type Composition,
  type EditResult,
  findClip,
  isFramedClip,
  mainLayerOf,
  mapLayers,
  setClipBackdrop,
  setTimelineBackdrop,
  type TimelineItem,
} from '@kavrix/editor-document'

import { type EditorHost, singleSelectedItem } from '../../../host/index.ts'

function backdropOf(item: TimelineItem | undefined): Backdrop | undefined {
  return item && 'backdrop' in item ? item.backdrop : undefined
}

export function ownBackdropOf(project: Composition, clipId: string): Backdrop | undefined {
  return backdropOf(findClip(project, clipId))
}

/** The id of the selected main-row clip, unless it stands on a blurred copy of itself. */
export function backgroundTarget(host: EditorHost): string | undefined {
  const selected = singleSelectedItem(host)
  // Clips on other rows are no target, even if their kind could take a backdrop.
  if (!selected || selected.layer.id !== mainLayerOf(host.project)?.id) return undefined
  const { item } = selected
  const takesBackdrop = isFramedClip(item) || item.kind === 'lottie'
  return takesBackdrop && item.backdrop?.kind !== 'blurredSelf' ? item.id : undefined
}

export function applyBackground(
  project: Composition,
  clipId: string,
  backdrop: Backdrop,
  isForAll: boolean,
): EditResult {
  if (!isForAll) return { project: setClipBackdrop(project, clipId, backdrop), dropped: [] }
  const mainRowId = mainLayerOf(project)?.id
  // Own backdrops would hide the shared one, so they are stripped from the main row; clips on a
  // blurred copy of themselves keep theirs.
  const cleared = mapLayers(project, (layer) => {
    if (layer.id !== mainRowId) return layer
    const clips = layer.clips.map((item) => {
      if (!('backdrop' in item) || !item.backdrop) return item
      const { backdrop: own, ...bare } = item
      if (own.kind === 'blurredSelf') return item
      // Thrown when a clip would have to change, so a locked row without own backdrops passes.
      if (layer.locked) throw new Error('Layer is locked')
      return bare
    })
    return { ...layer, clips }
  })
  const shared = backdrop.kind === 'blurredSelf' ? undefined : backdrop
  return { project: setTimelineBackdrop(cleared, shared), dropped: [] }
}

/**
 * Takes one level away per call: with red on the clip and blue on the timeline, the first removal
 * leaves blue and the second clears it.
 */
export function removeBackground(project: Composition, clipId: string): Composition {
  return ownBackdropOf(project, clipId)
    ? setClipBackdrop(project, clipId, undefined)
    : setTimelineBackdrop(project, undefined)
}

export function assetUrlOf({ document }: EditorHost, mediaId: string): string | undefined {
  const source = document.media.find(({ id }) => id === mediaId)?.source
  return source?.type === 'url' ? source.url : undefined
}
