import { ClapperboardIcon, RotateCwIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import { UserChatBubble } from '../../features/chat-kit/index.ts'
import {
  projectHeaderOf,
  type UploadBatch,
  useConversationUploads,
} from '../../features/conversations/index.ts'
import type { UploadItem } from '../../features/uploads/index.ts'
import type { Conversation, MessagePart, OutgoingMessage } from '../../foundation/api/index.ts'
import { MediaChipRow, UploadItemChip } from '../resources/index.ts'

type UserMessageProps = {
  parts: readonly (MessagePart | OutgoingMessage['parts'][number])[]
  media: Conversation['media']
}

export function UserMessage({ parts, media = {} }: UserMessageProps) {
  return parts.map((part, index) => {
    if (part.type === 'text') return <UserText key={index} text={part.text} />
    if (part.type !== 'media') return null
    return (
      <MediaChipRow
        key={index}
        mediaIds={part.mediaIds}
        fileNames={'fileNames' in part ? part.fileNames : undefined}
        media={media}
        isUser
      />
    )
  })
}

function UserText({ text }: { text: string }) {
  const header = projectHeaderOf(text)
  return (
    <>
      {header && <ProjectSubjectChip title={header.title} />}
      <UserChatBubble>{header?.text ?? text}</UserChatBubble>
    </>
  )
}

function ProjectSubjectChip({ title }: { title: string }) {
  const { t } = useTranslation('assistant')
  const subject = t('project_chat.subject', { title })
  return (
    <span
      title={subject}
      className="flex max-w-[85%] items-center gap-1.5 rounded-full bg-neutral-container px-2.5 py-1 text-caption text-on-surface-muted"
    >
      <ClapperboardIcon aria-hidden className="size-3.5 shrink-0" />
      <span className="truncate">{subject}</span>
    </span>
  )
}

export function PendingMediaRow({
  batch,
  items,
}: {
  batch: UploadBatch
  items: readonly UploadItem[]
}) {
  const { t } = useTranslation('assistant')
  const { retryBatch } = useConversationUploads()
  return (
    <>
      <div className="flex max-w-full flex-wrap justify-end gap-2">
        {items.map((item) => (
          <UploadItemChip key={item.id} item={item} />
        ))}
      </div>
      {batch.status === 'failed' && (
        <Button
          variant="ghost"
          intent="danger"
          size="sm"
          className="h-auto max-w-full py-2 text-left whitespace-normal"
          onClick={() => retryBatch(batch.id)}
        >
          <RotateCwIcon />
          {t('thread.media_post_failed')}
        </Button>
      )}
    </>
  )
}
