import { useQueryClient } from '@tanstack/react-query'
import { useLocation } from 'react-router'

import {
  type AssistantMessage,
  isConversationNotFound,
  useDomain,
} from '../../../foundation/api/index.ts'
import { useInterruptedWorkToast } from '../../../shell/interrupted-work/index.ts'
import { HOME_COMPOSER, useSharedAttachments } from '../../attachments/index.ts'
import { textOfMessage } from '../turns/outgoing-message.ts'
import { withoutProjectHeaders } from '../turns/project-header.ts'
import { cachedTurn, isTurnAnswered, restoreTurn, turnQuestionOf } from '../turns/turn-state.ts'
import { joined } from './unsent-now.ts'
import type { UnsentMessage } from './unsent-record.ts'

/** What of it the conversation does not have yet, or has not answered. */
function missingIn(messages: readonly AssistantMessage[], unsent: UnsentMessage) {
  const mediaIds = new Set(
    messages.flatMap(({ parts }) =>
      parts.flatMap((part) => (part.type === 'media' ? part.mediaIds : [])),
    ),
  )
  const { attachments, imported = [], outgoing } = unsent
  const turn = outgoing && { message: outgoing }
  const isStored = turn !== undefined && turnQuestionOf(messages, turn) !== undefined
  // Videos that were on their way without a text come back by themselves.
  const isOpen = turn && !isTurnAnswered(messages, turn) && (isStored || textOfMessage(outgoing))
  return {
    ...unsent,
    attachments: attachments.filter(({ mediaId }) => !mediaId || !mediaIds.has(mediaId)),
    imported: imported.filter(({ mediaId }) => !mediaIds.has(mediaId)),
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
  const { local, texts, importedVideos } = useSharedAttachments()!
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
    const { text, wasSent, attachments, imported, outgoing, isStored } = missing

    const canRestoreTurn = composer !== HOME_COMPOSER && !cachedTurn(cache, composer)
    if (outgoing && canRestoreTurn) restoreTurn(cache, composer, outgoing)
    const words = outgoing && !isStored && !canRestoreTurn ? textOfMessage(outgoing) : ''
    texts.set(composer, joined(withoutProjectHeaders(joined(words, text)), texts.of(composer)))
    // Only the home composer shows them.
    importedVideos.set(HOME_COMPOSER, [...imported, ...importedVideos.of(HOME_COMPOSER)])
    local.restore(attachments, composer === HOME_COMPOSER ? undefined : composer)

    const isInSight = composer === HOME_COMPOSER || isOpen
    const isMissed = (outgoing && !isStored) || attachments.length > 0 || (wasSent && text !== '')
    if (!isInSight && isMissed) tell('message', composer)
  }
}
