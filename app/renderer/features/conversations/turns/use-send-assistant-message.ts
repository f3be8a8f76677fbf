import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useMemo, useRef, useState } from 'react'

import { type OutgoingMessage, useDomain } from '../../../foundation/api/index.ts'
import { useAppLocale } from '../../../foundation/locale/index.ts'
import { runTurn } from './stream-turn.ts'
import { cachedTurn, isTurnActive } from './turn-state.ts'

export type ConversationSender = {
  /** False when the message was not taken, because a turn is active. */
  send: (message: OutgoingMessage) => boolean
  stop: () => void
  isSending: boolean
}

export function useSendAssistantMessage(conversationId: string): ConversationSender {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const locale = useAppLocale()
  const current = useRef<AbortController>(null)
  const [running, setRunning] = useState(0)

  const send = useCallback(
    (message: OutgoingMessage) => {
      if (isTurnActive(cachedTurn(cache, conversationId))) return false
      current.current = new AbortController()
      const { signal } = current.current
      setRunning((count) => count + 1)
      void runTurn({ domain, cache, conversationId, message, locale, signal }).then(() =>
        setRunning((count) => count - 1),
      )
      return true
    },
    [domain, cache, conversationId, locale],
  )
  const stop = useCallback(() => current.current?.abort(), [])
  useEffect(() => stop, [stop])

  return useMemo(() => ({ send, stop, isSending: running > 0 }), [send, stop, running])
}
