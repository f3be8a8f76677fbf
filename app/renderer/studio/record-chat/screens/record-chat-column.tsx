import { CircleDotIcon } from 'lucide-react'
import { type ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn, Spinner } from '../../../design-system/index.ts'
import { ChatColumn, ChatComposer, COMPOSER_MORPH_ID } from '../../../features/chat-kit/index.ts'
import { PlusButton } from '../../../features/video-import/index.ts'
import { type RecordChat, type RecordChatStage, type ReplyId, revealTimeOf } from '../chat/index.ts'
import type { RecordingProject } from '../hand-over/index.ts'
import { RISING } from './entrances.ts'
import { RecordChatMessages } from './record-chat-messages.tsx'

const CHIP_STAGGER_MS = 60

const QUICK_REPLIES: Partial<Record<RecordChatStage, ReplyId[]>> = {
  choose: ['with_script', 'without_script', 'last_script'],
  review: ['record'],
}

type RecordChatColumnProps = ComponentProps<typeof PlusButton> & {
  chat: RecordChat
  project: RecordingProject
  onOpenScript: () => void
  split: { onHide: () => void } | null
  leadsBackToChat: boolean
  onClose: () => void
}

function placeholderOf({ stage, script }: RecordChat) {
  if (stage === 'choose' || stage === 'topic') return 'placeholder_topic'
  return script ? 'placeholder_change' : 'placeholder_script'
}

export function RecordChatColumn({
  chat,
  project,
  onOpenScript,
  split,
  leadsBackToChat,
  onClose,
  ...picking
}: RecordChatColumnProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  const isBusy = chat.isWriting || project.isSaving
  return (
    <ChatColumn
      title={chat.idea || t('new_recording')}
      split={split}
      backLabel={leadsBackToChat ? t('back_to_chat') : undefined}
      onClose={onClose}
      messages={<RecordChatMessages chat={chat} onOpenScript={onOpenScript} />}
      footer={
        <>
          {(project.hasFailed || (!split && project.isSaving)) && (
            <RecordingSaveStatus hasFailed={project.hasFailed} />
          )}
          {!isBusy && !chat.isThinking && <RecordChatReplies chat={chat} />}
          <ChatComposer
            placeholder={t(placeholderOf(chat))}
            isDisabled={isBusy}
            onSend={chat.send}
            keptDraft={chat.draft}
            attach={<PlusButton {...picking} />}
            morphId={split ? undefined : COMPOSER_MORPH_ID}
          />
        </>
      }
    />
  )
}

function RecordChatReplies({ chat }: { chat: RecordChat }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat.replies' })
  const last = chat.entries.at(-1)
  const replies = (QUICK_REPLIES[chat.stage] ?? []).filter(
    (id) => id !== 'last_script' || chat.hasLastScript,
  )
  const appearAfterMs = last?.from === 'ai' && last.kind === 'text' ? revealTimeOf(last.text) : 0
  return (
    <div className="scrollbar-hidden -m-1 flex gap-2 overflow-x-auto p-1 empty:hidden">
      {replies.map((id, index) => (
        <span
          key={id}
          className={cn('shrink-0 duration-250 ease-out', RISING)}
          style={{ transitionDelay: `${appearAfterMs + index * CHIP_STAGGER_MS}ms` }}
        >
          <Button
            shape="pill"
            {...(id !== 'record' && { variant: 'outline', intent: 'neutral' })}
            onClick={() => chat.reply(id, t(id))}
          >
            {id === 'record' && <CircleDotIcon aria-hidden className="size-4" />}
            {t(id)}
          </Button>
        </span>
      ))}
    </div>
  )
}

function RecordingSaveStatus({ hasFailed }: { hasFailed: boolean }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'record_chat' })
  return (
    <p
      role="status"
      className={cn(
        'flex items-center gap-2 px-1 text-body-2',
        hasFailed ? 'text-error' : 'text-on-surface-muted',
      )}
    >
      {!hasFailed && <Spinner />}
      {t(hasFailed ? 'save_failed' : 'creating')}
    </p>
  )
}
