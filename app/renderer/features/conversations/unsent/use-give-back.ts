import { useQueryClient } from '@tanstack/react-query'
import { useLocation } from 'react-router'

import {
  type AssistantMessage,
  isConversationNotFound,
  type OutgoingMessage,
  useDomain,
} from '../../../foundation/api/index.ts'
import { useInterruptedWorkToast } from '../../../shell/interrupted-work/index.ts'
import { HOME_COMPOSER, type ImportedVideo, useSharedAttachments } from '../../attachments/index.ts'
import { textOfMessage } from '../turns/outgoing-message.ts'
import { withoutProjectHeaders } from '../turns/project-header.ts'
import { cachedTurn, isTurnAnswered, restoreTurn, turnQuestionOf } from '../turns/turn-state.ts'
import { useAssistantUploads } from '../uploads/assistant-uploads.tsx'
import { joined } from './unsent-now.ts'
import type { UnsentMessage } from './unsent-record.ts'

const videosOf = ({ parts }: OutgoingMessage): ImportedVideo[] =>
  parts.flatMap((part) =>
    part.type === 'media'
      ? part.mediaIds.map((mediaId) => ({ mediaId, name: part.fileNames[mediaId] ?? null }))
      : [],
  )

/** What of it the conversation does not have yet, or has not answered. */
function missingIn(messages: readonly AssistantMessage[], unsent: UnsentMessage) {
  const mediaIds = new Set(
    messages.flatMap(({ parts }) =>
      parts.flatMap((part) => (part.type === 'media' ? part.mediaIds : [])),
    ),
  )
  const { attachments, imported = [], links = [], outgoing } = unsent
  const kept = new Set([...attachments, ...imported].map(({ mediaId }) => mediaId))
  const sentVideos = outgoing ? videosOf(outgoing) : []
  const turn = outgoing && { message: outgoing }
  const isStored = turn !== undefined && turnQuestionOf(messages, turn) !== undefined
  // Most videos that were on their way are kept with what leads back to them.
  const isMissed = sentVideos.some(({ mediaId }) => !kept.has(mediaId) && !mediaIds.has(mediaId))
  const isOpen =
    turn &&
    !isTurnAnswered(messages, turn) &&
    (isStored || isMissed || textOfMessage(outgoing) !== '')
  return {
    ...unsent,
    attachments: attachments.filter(({ mediaId }) => !mediaId || !mediaIds.has(mediaId)),
    imported: imported.filter(({ mediaId }) => !mediaIds.has(mediaId)),
    links,
    outgoing: isOpen ? outgoing : undefined,
    isStored,
  }
}

/**
 * Gives an unsent message of an earlier page back to its composer, in the same moment in which it
 * is released from where it was kept.
 */
export function useGiveBack() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { pathname } = useLocation()
  const { local, texts, importedVideos, importingLinks, givenUp } = useSharedAttachments()!
  const { restoreResources } = useAssistantUploads()
  const tell = useInterruptedWorkToast()

  const conversationOf = (conversationId: string) =>
    domain
      .getAssistantContext()
      .get(conversationId)
      .then(
        ({ messages = [] }) => ({ messages, isUnstarted: messages.length === 0 }),
        (error: unknown) => ({ messages: [], isUnstarted: isConversationNotFound(error) }),
      )

  return async (
    earlierComposer: string,
    earlier: UnsentMessage,
    release: () => boolean,
  ): Promise<void> => {
    const isAtHome = earlierComposer === HOME_COMPOSER
    const { messages, isUnstarted } = isAtHome
      ? { messages: [], isUnstarted: false }
      : await conversationOf(earlierComposer)
    if (!release()) return
    const isOpen = pathname.includes(earlierComposer)
    // A chat in which nothing was said yet was only begun for this message.
    const composer = isUnstarted && !isOpen ? HOME_COMPOSER : earlierComposer
    const missing = missingIn(messages, earlier)
    const { text, wasSent, attachments, imported, links, outgoing, isStored } = missing

    const canRestoreTurn = composer !== HOME_COMPOSER && !cachedTurn(cache, composer)
    if (outgoing && canRestoreTurn) restoreTurn(cache, composer, outgoing)
    const lost = outgoing && !isStored && !canRestoreTurn ? outgoing : null
    const words = lost ? textOfMessage(lost) : ''
    const videos = lost ? [...imported, ...videosOf(lost)] : imported
    texts.set(composer, joined(withoutProjectHeaders(joined(words, text)), texts.of(composer)))
    // Only the home composer shows them.
    const atHome = importedVideos.of(HOME_COMPOSER)
    const others = atHome.filter(({ mediaId }) => !videos.some((one) => one.mediaId === mediaId))
    importedVideos.set(HOME_COMPOSER, [...videos, ...others])
    const asked = links.map(({ url, title }) => ({ url, title }))
    importingLinks.set(HOME_COMPOSER, [...asked, ...importingLinks.of(HOME_COMPOSER)])
    local.restore(attachments, composer === HOME_COMPOSER ? undefined : composer)
    restoreResources(earlierComposer, earlier.resources ?? [])

    const isInSight = composer === HOME_COMPOSER || isOpen
    const isMissed = (outgoing && !isStored) || attachments.length > 0 || (wasSent && text !== '')
    if (isInSight) return
    if (earlier.isGivenUp) givenUp.set(composer, true)
    else if (isMissed) tell('message', composer)
  }
}
