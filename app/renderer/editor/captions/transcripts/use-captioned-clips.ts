/*
 * Keeps the captions of a store's clips complete for as long as a component is mounted and the
 * project may be edited. Words are read in steps, from the medium's key to its completed subtitles
 * to their content.
 */
import type { EditorDocumentStore, MediaReference } from '@kavrix/editor-document'
import { useEffect } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'
import { transcriptKeyOf } from '../settings/index.ts'
import { fetchCaptionWords } from './caption-words.ts'
import { completedSubtitles } from './completed-subtitles.ts'
import { keepClipsCaptioned } from './keep-clips-captioned.ts'

/** Whatever captioned clips come to show of their films is captioned, too. */
export function useCaptionedClips(
  store: EditorDocumentStore,
  projectId: string,
  isViewOnly: boolean,
): void {
  const { domain } = useDomain()
  useEffect(() => {
    if (isViewOnly) return
    async function wordsIn(reference: MediaReference) {
      const key = transcriptKeyOf(reference)
      // An empty list is an answer as well: the medium isn't asked for again while this effect
      // lasts.
      if (key === undefined) return []
      const subtitles = await completedSubtitles(domain.getCaptionsContext(), projectId, key)
      return subtitles ? fetchCaptionWords(subtitles.url) : []
    }
    // React calls the returned function before the effect runs anew and on unmounting, which ends
    // the subscription.
    return keepClipsCaptioned({ store, wordsIn })
  }, [store, projectId, isViewOnly, domain])
}
