import {
  allLayers,
  type EditorDocument,
  type Layer,
  type TextClip,
  type TimelineItem,
} from '@kavrix/editor-document'

import type { Project } from '../../../foundation/api/index.ts'
import { mapRows, withTimeline } from '../ranges/index.ts'

export type ClipRef = { layerId: string; clipId: string }

const hookTextDefaultRef: ClipRef = { layerId: 'texts', clipId: 'g_txt_hook' }
const hookTitleRef: ClipRef = { layerId: 'hook-title', clipId: 'hook' }

export function textHookRef({ hook }: Pick<Project, 'hook'>): ClipRef | undefined {
  return hook?.kind === 'text' ? { layerId: hook.layerId, clipId: hook.clipId } : undefined
}

export function clipByRef(document: EditorDocument, { layerId, clipId }: ClipRef) {
  const row = allLayers(document.project).find(({ id }) => id === layerId)
  return row?.clips.find(({ id }) => id === clipId)
}

export function textClipByRef(document: EditorDocument, ref: ClipRef): TextClip | undefined {
  const clip = clipByRef(document, ref)
  return clip?.kind === 'text' ? clip : undefined
}

/** Where the document keeps its headline, or would keep one. */
export function hookTextRef(document: EditorDocument, named?: ClipRef | null): ClipRef {
  if (named && clipByRef(document, named)) return named
  if (clipByRef(document, hookTextDefaultRef)) return hookTextDefaultRef
  return named ?? hookTitleRef
}

export function changeClipByRef(
  document: EditorDocument,
  { layerId, clipId }: ClipRef,
  change: (clip: TimelineItem) => TimelineItem | [],
): EditorDocument {
  return mapRows(document, (row) =>
    row.id === layerId
      ? { ...row, clips: row.clips.flatMap((clip) => (clip.id === clipId ? change(clip) : clip)) }
      : row,
  )
}

export function removeClipByRef(document: EditorDocument, ref: ClipRef): EditorDocument {
  return changeClipByRef(document, ref, () => [])
}

export function moveClipToStart(document: EditorDocument, ref: ClipRef): EditorDocument {
  return changeClipByRef(document, ref, (clip) => ({ ...clip, startTicks: 0 }))
}

export function upsertClipByRef(
  document: EditorDocument,
  ref: ClipRef,
  clip: TimelineItem,
): EditorDocument {
  if (clipByRef(document, ref)) return changeClipByRef(document, ref, () => clip)
  const isItsRow = ({ id }: Layer) => id === ref.layerId
  if (allLayers(document.project).some(isItsRow)) {
    return mapRows(document, (row) =>
      isItsRow(row) ? { ...row, clips: [...row.clips, clip] } : row,
    )
  }
  const layers = [...document.project.timeline.layers, { id: ref.layerId, clips: [clip] }]
  return withTimeline(document, { layers })
}
