/*
 * Gathers what the captions tool shows and can change for one clip. The document on display comes
 * from the clip's shared store, and the words, the still time, the visibility and the selected
 * style are derived from it on each render. Both setters go through that store's change function,
 * so their result returns by way of the same document. The list of styles is fetched separately,
 * and only for a document that has words.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'

import { type Project, type PublicCaptionStyle, useDomain } from '../../foundation/api/index.ts'
import { useClipDocument } from '../document/index.ts'
import { keptRanges, mainTranscript } from '../hook/index.ts'
import { SILENT_QUERY } from '../silent-query.ts'
import { toSpokenWords } from '../words/index.ts'
import { captionClipRows, captionStillTime } from './caption-choices.ts'
import {
  applyCaptionPresetToAll,
  captionPresetIdOf,
  captionsShown,
  setCaptionsShown,
} from './caption-edits.ts'

const MOST_STYLES = 100
/**
 * A shared constant, so that a list that is not loaded keeps the same identity from render to
 * render.
 */
const NO_STYLES: readonly PublicCaptionStyle[] = []

export type ClipCaptions = ReturnType<typeof useClipCaptions>

export function useClipCaptions(project: Project, saved: EditorDocument) {
  const { shown, change } = useClipDocument(project, saved)
  const transcript = mainTranscript(shown)
  // The words keep their identity while the transcript does; the memoised still in the panel
  // depends on that.
  const words = useMemo(() => toSpokenWords(transcript), [transcript])
  const ranges = keptRanges(shown)
  const styles = useVerticalCaptionStyles(words.length > 0)
  // A missing id becomes NaN, and so does one that is not a number; both are returned below as
  // null. The id "7" becomes 7.
  const presetId = Number(captionPresetIdOf(shown) ?? Number.NaN)
  return {
    shown,
    words,
    hasCaptions: words.length > 0,
    hasSpeechInClip: captionClipRows(shown).length > 0,
    stillTime: captionStillTime(ranges, words),
    isShown: captionsShown(shown),
    setIsShown: (isShown: boolean) => change((document) => setCaptionsShown(document, isShown)),
    styles,
    selectedStyleId: Number.isNaN(presetId) ? null : presetId,
    selectStyle: (style: PublicCaptionStyle) =>
      change((document) => applyCaptionPresetToAll(document, style)),
  }
}

function useVerticalCaptionStyles(enabled: boolean): readonly PublicCaptionStyle[] {
  const { domain } = useDomain()
  // The key names no project, so clips share one cached list, and the infinite stale time keeps it
  // from being read again because of its age.
  const { data } = useQuery({
    queryKey: ['collection', 'caption-styles'],
    queryFn: async () => {
      const query = { limit: MOST_STYLES, aspectRatio: 'VERTICAL' } as const
      return (await domain.getCaptionsContext().getPublicCaptionStyles(query)).elements
    },
    ...SILENT_QUERY,
    staleTime: Infinity,
    enabled,
  })
  return data ?? NO_STYLES
}
