/*
 * Puts recorded takes that have been given a media id into the imported videos of the home
 * composer. The hook goes through the upload batches whenever they or their items change, picks
 * the takes it has not seen and shows them, unless the cached conversation has a collection.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'

import {
  HOME_COMPOSER,
  type ImportedVideo,
  type SharedAttachments,
  useSharedAttachments,
} from '../../attachments/index.ts'
import { cachedConversation } from '../conversation-cache.ts'
import { useAssistantUploads } from './assistant-uploads.tsx'
import { isTake, itemsOf } from './upload-status.ts'

/** Whether these takes stand in the home composer; others are left alone. */
export function showTakesAtHome(
  { importedVideos }: Pick<SharedAttachments, 'importedVideos'>,
  takes: readonly ImportedVideo[],
  isShown: boolean,
): void {
  const others = importedVideos
    .of(HOME_COMPOSER)
    .filter(({ mediaId }) => !takes.some((take) => take.mediaId === mediaId))
  // The same takes were filtered out above, so showing one twice does not double it.
  importedVideos.set(HOME_COMPOSER, isShown ? [...others, ...takes] : others)
}

/** A take exists nowhere else, and its new chat may be left before it has even opened. */
export function useNewTakesAtHome(): void {
  const shared = useSharedAttachments()!
  const { batches, items } = useAssistantUploads()
  const cache = useQueryClient()
  const known = useRef(new Set<string>())
  useEffect(() => {
    for (const { conversationId, itemIds } of batches) {
      const takes = itemsOf(itemIds, items).flatMap(({ mediaId, file: { name, type } }) =>
        mediaId && isTake(name, type) && !known.current.has(mediaId) ? [{ mediaId, name }] : [],
      )
      if (takes.length === 0) continue
      // Noted even if the take is not shown, so a later run does not put back one that was removed
      // from the composer.
      for (const { mediaId } of takes) known.current.add(mediaId)
      // A conversation that is not in the cache counts as one without a collection.
      if (!cachedConversation(cache, conversationId)?.collectionId)
        showTakesAtHome(shared, takes, true)
    }
  }, [batches, items, cache, shared])
}
