import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { isAttachmentFailed, type LocalAttachment } from '../local-attachment.ts'
import type { LocalAttachments } from '../local/use-local-attachments.ts'
import { type SharedAttachments, useSharedAttachments } from '../sending/shared-attachments.tsx'
import { LocalAttachmentChip } from './local-attachment-chip.tsx'

type LocalAttachmentChipsProps = {
  attachments: readonly LocalAttachment[]
  local: Pick<LocalAttachments, 'remove' | 'retry'>
}

export function LocalAttachmentChips({ attachments, local }: LocalAttachmentChipsProps) {
  return attachments.map((attachment) => (
    <LocalAttachmentChip
      key={attachment.id}
      attachment={attachment}
      onRemove={() => local.remove(attachment)}
      onRetry={(chooseCookies) => local.retry(attachment, chooseCookies)}
    />
  ))
}

export function LocalAttachmentList({
  className,
  ...chips
}: LocalAttachmentChipsProps & { className?: string }) {
  if (chips.attachments.length === 0) return null
  return (
    <div className={cn('flex flex-wrap items-start gap-2', className)}>
      <LocalAttachmentChips {...chips} />
    </div>
  )
}

type ConversationListProps = { conversationId: string; className?: string }

/** What was sent and is still on this computer. While it is mounted, new attachments go to this conversation. */
export function ConversationLocalAttachments({ conversationId, className }: ConversationListProps) {
  const { t } = useTranslation('workspace')
  const shared = useSharedAttachments()
  const setCurrentConversation = shared?.setCurrentConversation
  useEffect(() => {
    setCurrentConversation?.(conversationId)
    return () => setCurrentConversation?.(null)
  }, [setCurrentConversation, conversationId])
  if (!shared) return null
  const sending = shared.sendingOf(conversationId)
  const isHeldUp =
    sending.length > 0 && shared.isSendingTo(conversationId) && sending.every(isAttachmentFailed)
  return (
    <>
      <LocalAttachmentList attachments={sending} local={shared.local} className={className} />
      {isHeldUp && (
        <p role="status" className="text-right text-caption text-error">
          {t('home.fix_failed_video')}
        </p>
      )}
    </>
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
