/*
 * Posts messages made of videos to a conversation and keeps imported videos from getting lost on
 * the way. usePostMediaMessage sends one message, either as a streamed turn or as a plain save.
 * usePostImportedVideos lists the videos as unsent around that call, and useHandOverImportedVideos
 * moves them to the home composer with a toast for trying again when it fails. The import of a
 * channel video ends in the same path once the server has the video.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { type Conversation, useDomain } from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import { refreshQuery } from '../../foundation/live-events/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { HOME_COMPOSER, type ImportedVideo, useSharedAttachments } from '../attachments/index.ts'
import {
  importSocialVideo,
  type ImportRequest,
  useImportFailureToast,
} from '../video-import/server-import/index.ts'
import { cachedConversation, mergeSavedMessages } from './conversation-cache.ts'
import { assistantQueryKeys } from './query-keys.ts'
import { newClientMessageId } from './turns/outgoing-message.ts'
import { untilSilence } from './turns/silence.ts'
import { runTurn } from './turns/stream-turn.ts'
import { cachedTurn, isTurnActive } from './turns/turn-state.ts'

export type MediaMessage = {
  conversationId: string
  /**
   * Made once, before the mutation starts, so every retry carries the same id.
   */
  clientMessageId: string
  mediaIds: string[]
  /**
   * Names by mediaId. A video without a name has no entry: of { a: 'Boat' } and a nameless b, only
   * a appears.
   */
  fileNames: Record<string, string>
  /**
   * A wish rather than a promise: while another turn is active, the message is sent without asking
   * for an answer.
   */
  shouldReply: boolean
}

function importedMediaMessageOf(
  conversationId: string,
  videos: readonly ImportedVideo[],
  { shouldReply }: { shouldReply: boolean },
): MediaMessage {
  return {
    conversationId,
    clientMessageId: newClientMessageId(),
    mediaIds: videos.map(({ mediaId }) => mediaId),
    fileNames: Object.fromEntries(
      videos.flatMap(({ mediaId, name }) => (name === null ? [] : [[mediaId, name]])),
    ),
    shouldReply,
  }
}

/** Videos that are added again without a word only go on uploading, which is nothing to answer. */
export const isOnlyResumed = (
  { mediaIds, shouldReply }: MediaMessage,
  conversation: Conversation | undefined,
): boolean =>
  shouldReply &&
  mediaIds.every((mediaId) => conversation?.media?.[mediaId]?.status === 'PENDING_UPLOAD')

export function usePostMediaMessage() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const locale = useAppLocale()
  return useMutation({
    retry: 2,
    // Runs anew on each retry, so whether a turn is active is decided again for every attempt.
    async mutationFn({
      conversationId,
      clientMessageId,
      mediaIds,
      fileNames,
      shouldReply,
    }: MediaMessage) {
      // A conversation never streams two answers at once.
      const reply = shouldReply && !isTurnActive(cachedTurn(cache, conversationId))
      const message = {
        clientMessageId,
        parts: [{ type: 'media' as const, mediaIds, fileNames }],
        reply,
      }
      // Nothing keeps the controller, so nobody can abort this signal: leaving the screen doesn't
      // stop the message.
      const { signal } = new AbortController()
      if (reply) return runTurn({ domain, cache, conversationId, message, locale, signal })

      // The request gets the signal that untilSilence passes in, not the one above, so that
      // waiting can be ended from there.
      const answer = await untilSilence(signal, (limited, onEvent) =>
        domain
          .getAssistantContext()
          .sendMessage(conversationId, message, { locale, signal: limited, onEvent }),
      )
      // A saved message can be merged only into a conversation that is cached. In the other cases
      // the query is refreshed, as there is no message or no place to put it.
      if (answer.kind === 'saved' && cachedConversation(cache, conversationId))
        mergeSavedMessages(cache, conversationId, [answer.message])
      else refreshQuery(cache, assistantQueryKeys.conversation(conversationId))
    },
  })
}

type PostImportedVideos = (
  conversationId: string,
  videos: readonly ImportedVideo[],
  options: { shouldReply: boolean },
) => Promise<void>

/** While they are on their way, the videos are kept with all that is unsent. */
export function usePostImportedVideos(): PostImportedVideos {
  const { mutateAsync } = usePostMediaMessage()
  const { importedVideos } = useSharedAttachments()!
  return async (conversationId, videos, options) => {
    if (videos.length === 0) return
    // Added to those already listed, since an earlier post to the same conversation may still be
    // on its way.
    importedVideos.set(conversationId, [...importedVideos.of(conversationId), ...videos])
    try {
      await mutateAsync(importedMediaMessageOf(conversationId, videos, options))
    } finally {
      // Runs after success and failure alike. The list is read again, because it may have grown
      // during the request, and videos are matched by identity: callers must pass on the same
      // objects, not copies.
      const others = importedVideos.of(conversationId).filter((video) => !videos.includes(video))
      importedVideos.set(conversationId, others)
    }
  }
}

/** Videos that a conversation does not get stand in the home composer, until they are sent again. */
export function useHandOverImportedVideos() {
  const { t } = useTranslation('assistant', { keyPrefix: 'thread' })
  const post = usePostImportedVideos()
  const { importedVideos, returnText } = useSharedAttachments()!
  const atHome = () => importedVideos.of(HOME_COMPOSER)

  // Returns at once and never rejects to its caller; a failure ends in the toast below.
  function handOver(...[conversationId, videos, options]: Parameters<PostImportedVideos>): void {
    const tryAgain = () => {
      // Takes only what is still at Home, as some of the videos may have left it since the toast
      // appeared. They are removed there before posting, so they don't stand in two places. With
      // none left, the post does nothing.
      const left = atHome().filter((video) => videos.includes(video))
      importedVideos.set(
        HOME_COMPOSER,
        atHome().filter((video) => !left.includes(video)),
      )
      handOver(conversationId, left, options)
    }
    post(conversationId, videos, options).catch((error: unknown) => {
      reportError({ error, tags: { assistant: 'media-message' } })
      // By now the post has taken them off the conversation's own list, so this moves them and
      // doesn't double them.
      importedVideos.set(HOME_COMPOSER, [...atHome(), ...videos])
      // Words held back for these videos return to the composer of the conversation, not to Home.
      returnText(conversationId)
      showToast(
        {
          status: 'danger',
          title: t('import_not_added.title', { count: videos.length }),
          description: t('import_not_added.description', { count: videos.length }),
          action: { label: t('retry'), onClick: tryAgain },
        },
        { duration: Infinity },
      )
    })
  }
  return handOver
}

/**
 * Asks for an answer with each video, unlike a hand-over whose caller sets shouldReply to false.
 */
export function usePostUploadedMedia(conversationId: string): (video: ImportedVideo) => void {
  const handOver = useHandOverImportedVideos()
  return (video) => handOver(conversationId, [video], { shouldReply: true })
}

export function channelVideoImportRequest(video: { id: string }): ImportRequest {
  return { source: 'video', network: 'twitch', videoId: video.id, kind: 'archive' }
}

/** The video reaches the conversation even when the screen that asked for it is gone by then. */
export function useChannelVideoImport(conversationId: string) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const post = usePostUploadedMedia(conversationId)
  const showFailure = useImportFailureToast()
  // The callbacks belong to the mutation itself. React Query would skip those given to mutate once
  // the component is gone, and the imported video would then never be posted.
  const { mutate } = useMutation({
    mutationFn: (video: { id: string; title: string }) =>
      importSocialVideo(domain, cache, channelVideoImportRequest(video)),
    // The title from the channel becomes the file name in the message.
    onSuccess: ({ mediaId }, { title }) => post({ mediaId, name: title }),
    onError: (error) => showFailure(error),
  })
  return { importChannelVideo: mutate }
}
