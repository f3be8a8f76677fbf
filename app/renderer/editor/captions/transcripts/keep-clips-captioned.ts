import type { CaptionWord, EditorDocumentStore, MediaReference } from '@kavrix/editor-document'

import { domainLogger } from '../../../foundation/api/index.ts'
import { assetsBeyondWords, withMissingWords } from '../settings/index.ts'

type Collaborators = {
  store: Pick<EditorDocumentStore, 'getSnapshot' | 'subscribe' | 'amend'>
  /** What is said in a medium; nothing where nobody has listened to it. */
  wordsIn: (reference: MediaReference) => Promise<readonly CaptionWord[]>
}

/**
 * A project knows only the words around its clips. Where an edit shows more of a film, this takes in
 * what is said there. Gives a function that ends it.
 */
export function keepClipsCaptioned({ store, wordsIn }: Collaborators): () => void {
  /** By asset id; none of those that are still being read. */
  const heard = new Map<string, readonly CaptionWord[]>()
  let isAmending = false
  let hasEnded = false

  async function hear(reference: MediaReference): Promise<void> {
    heard.set(reference.id, [])
    try {
      heard.set(reference.id, await wordsIn(reference))
    } catch (error) {
      domainLogger.error('[captions] the words of a video could not be read', error)
      // The next edit tries again.
      heard.delete(reference.id)
      return
    }
    complete()
  }

  function complete(): void {
    // The store tells of what is amended here, too.
    if (isAmending || hasEnded) return
    const { project, media } = store.getSnapshot().document
    const assetIds = assetsBeyondWords(project)
    for (const reference of media) {
      if (assetIds.has(reference.id) && !heard.has(reference.id)) void hear(reference)
    }
    const completed = withMissingWords(project, (assetId) => heard.get(assetId) ?? [])
    if (completed === project) return
    isAmending = true
    try {
      store.amend(() => completed)
    } finally {
      isAmending = false
    }
  }

  complete()
  const unsubscribe = store.subscribe(complete)
  return () => {
    hasEnded = true
    unsubscribe()
  }
}
