/*
 * Places the B-rolls of the shown document over its sentences and gives the sentence views their
 * lookups and edits. Clips are placed once, from the scenes and the starts of the kept ranges;
 * pictures, cuts and block lookups all read that one list. Uploads are mixed in from their own
 * hook.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { useCallback, useMemo } from 'react'

import { brollClips } from '../../../editor/media/b-roll-clips.ts'
import type { Project } from '../../../foundation/api/index.ts'
import { useClipDocument } from '../../document/index.ts'
import { cutBrollRange, keptRangeStarts } from '../../hook/index.ts'
import { type ClipSpan, sentenceClipSpan, type SourceRange } from '../../kept-time.ts'
import type { SentenceModel } from '../sentences/sentence-model.ts'
import { brollOver, brollRegroupingOf, type PlacedBroll, placedBrollOf } from './placed-b-rolls.ts'
import { useBrollPictures } from './use-b-roll-pictures.ts'
import { useBrollUploads } from './use-b-roll-uploads.ts'

export type BrollPlacements = ReturnType<typeof useBrollPlacement>

/** The document's B-rolls as they lie over the sentences, and the ways to add and remove them. */
export function useBrollPlacement(
  project: Project,
  saved: EditorDocument,
  { words, scenes }: Pick<SentenceModel, 'words' | 'scenes'>,
) {
  const { shown, change } = useClipDocument(project, saved)
  const starts = useMemo(() => keptRangeStarts(shown), [shown])
  // The memo also keeps the array's identity, on which the picture map and the cuts below depend.
  const placed = useMemo(
    () => brollClips(shown).map((clip) => placedBrollOf(clip, scenes, starts)),
    [shown, scenes, starts],
  )
  const pictures = useBrollPictures(placed)
  const spanOf = useCallback(
    (range: SourceRange) => sentenceClipSpan(scenes, starts, range),
    [scenes, starts],
  )
  return {
    ...useBrollUploads(project.projectId),
    cuts: useMemo(() => brollRegroupingOf(placed, words), [placed, words]),
    spanOf,
    // A block without a span in the clip gives null, even if a B-roll lies over its source range.
    brollIn: (block: SourceRange) => (spanOf(block) ? brollOver(placed, block) : null),
    // Null means either no B-roll or one whose picture has no URL yet; brollIn tells the two
    // apart.
    pictureOf: (broll: PlacedBroll | null) => (broll && pictures.get(broll.clipId)) ?? null,
    remove(broll: PlacedBroll, span: ClipSpan | null): void {
      // Works on the document that change passes in, not on the one this render has seen.
      change((document) => cutBrollRange(document, broll, span))
    },
  }
}
