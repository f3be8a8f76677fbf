import { useEffect } from 'react'

import { cn } from '../../../design-system/index.ts'
import type { LocalAttachment } from '../local-attachment.ts'
import type { LocalAttachments } from '../local/use-local-attachments.ts'
import { type SharedAttachments, useSharedAttachments } from '../sending/shared-attachments.tsx'
import { LocalAttachmentChip } from './local-attachment-chip.tsx'

type LocalAttachmentListProps = {
  attachments: readonly LocalAttachment[]
  local: Pick<LocalAttachments, 'remove' | 'retry'>
  className?: string
}

export function LocalAttachmentList({ attachments, local, className }: LocalAttachmentListProps) {
  if (attachments.length === 0) return null
  return (
    <div className={cn('flex flex-wrap items-start gap-2', className)}>
      {attachments.map((attachment) => (
        <LocalAttachmentChip
          key={attachment.id}
          attachment={attachment}
          onRemove={() => local.remove(attachment)}
          onRetry={(chooseCookies) => local.retry(attachment, chooseCookies)}
        />
      ))}
    </div>
  )
}

type ConversationListProps = { conversationId: string; className?: string }

/** What was sent and is still on this computer. While it is mounted, new attachments go to this conversation. */
export function ConversationLocalAttachments({ conversationId, className }: ConversationListProps) {
  const shared = useSharedAttachments()
  const setCurrentConversation = shared?.setCurrentConversation
  useEffect(() => {
    setCurrentConversation?.(conversationId)
    return () => setCurrentConversation?.(null)
  }, [setCurrentConversation, conversationId])
  if (!shared) return null
  return (
    <LocalAttachmentList
      attachments={shared.sendingOf(conversationId)}
      local={shared.local}
      className={className}
    />
  )
}

export function StagedLocalAttachments({
  shared,
  conversationId,
  className,
}: ConversationListProps & { shared: SharedAttachments }) {
  return (
    <LocalAttachmentList
      attachments={shared.stagedOf(conversationId)}
      local={shared.local}
      className={className}
    />
  )
}
