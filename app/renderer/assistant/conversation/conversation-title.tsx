import { useQueryClient } from '@tanstack/react-query'
import { AnimatePresence, motion } from 'motion/react'
import { useEffect, useState } from 'react'

import { ShimmerText } from '../../design-system/index.ts'
import { assistantQueryKeys, cachedTurn, isTurnActive } from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'

const FALLBACK_AFTER_MS = 6000
const POLL_INTERVAL_MS = 4000
const MAX_POLLS = 8

function fallbackTitleOf({ projects = {}, media = {} }: Partial<Conversation> = {}):
  | string
  | undefined {
  const fileName = Object.values(media).find((record) => record.fileName)?.fileName
  return Object.values(projects)[0]?.title || fileName?.replace(/\.[^.]*$/, '')
}

/** Null while the service is still expected to name the conversation. */
export function useConversationTitle(
  conversationId: string,
  conversation: Conversation | undefined,
  fallback: string,
): string | null {
  const cache = useQueryClient()
  const [isOverdue, setOverdue] = useState(false)
  const isNaming = conversation !== undefined && !conversation.title

  useEffect(() => {
    if (!isNaming) return
    let polls = 0
    const deadline = setTimeout(() => setOverdue(true), FALLBACK_AFTER_MS)
    const polling = setInterval(() => {
      if (++polls === MAX_POLLS) clearInterval(polling)
      if (isTurnActive(cachedTurn(cache, conversationId))) return
      void cache.invalidateQueries(
        { queryKey: assistantQueryKeys.conversation(conversationId), exact: true },
        { cancelRefetch: false },
      )
    }, POLL_INTERVAL_MS)
    return () => {
      clearTimeout(deadline)
      clearInterval(polling)
    }
  }, [isNaming, conversationId, cache])

  return conversation?.title || (isOverdue ? fallbackTitleOf(conversation) || fallback : null)
}

export function ConversationTitle({
  title,
  namingLabel,
}: {
  title: string | null
  namingLabel: string
}) {
  return (
    <AnimatePresence mode="wait" initial={false}>
      <motion.span
        key={title ?? ''}
        className="block truncate"
        initial={{ opacity: 0 }}
        animate={{ opacity: 1, transition: { duration: 0.2, ease: 'easeOut' } }}
        exit={{ opacity: 0, transition: { duration: 0.15, ease: 'easeIn' } }}
      >
        {title ?? (
          <ShimmerText className="mx-0 w-fit" shimmerWidth={160} durationMs={3600}>
            {namingLabel}
          </ShimmerText>
        )}
      </motion.span>
    </AnimatePresence>
  )
}
