import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useParams } from 'react-router'

import { Skeleton } from '../../design-system/index.ts'
import {
  ConversationLocalAttachments,
  useSharedAttachments,
} from '../../features/attachments/index.ts'
import {
  ChatColumn,
  ChatPageFrame,
  ChatPanelFrame,
  useWindowFileDrop,
} from '../../features/chat-kit/index.ts'
import {
  ConversationProvider,
  useConversationComposer,
  useConversationQuery,
  useIsTurnActive,
  useQueuedMessageSender,
} from '../../features/conversations/index.ts'
import { filesFromDataTransfer } from '../../features/uploads/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import { useWorkspacePanels } from '../../shell/panels/index.ts'
import { RecordChatEntry, useRecordChatAddress } from '../../studio/record-chat/index.ts'
import { QuestionsDock } from '../questions/index.ts'
import { ThreadLoading, ThreadMessages } from '../thread/index.ts'
import { ConversationNotices } from './conversation-notices.tsx'
import { ConversationTitle, useConversationTitle } from './conversation-title.tsx'
import { ConversationLeaveGuard, useChatLoss } from './leave-guard.tsx'
import { ThreadComposer } from './thread-composer.tsx'
import { useConversationTabStatus } from './use-conversation-tab-status.ts'
import { useEditingNotice } from './use-editing-notice.ts'
import { useStagedUploads } from './use-staged-uploads.ts'

export function ConversationPage() {
  const { t } = useTranslation('workspace')
  const conversationId = useParams().conversationId!
  const { chatWidth } = useWorkspacePanels()
  const recordChat = useRecordChatAddress()
  return (
    <ConversationProvider key={conversationId} conversationId={conversationId}>
      {recordChat.isOpen ? (
        <ConversationRecorder conversationId={conversationId} onClose={recordChat.close} />
      ) : (
        <ChatPageFrame>
          <ChatPanelFrame
            isSplit={false}
            isHidden={false}
            width={chatWidth}
            label={t('project.chat')}
          >
            <ConversationThread conversationId={conversationId} />
          </ChatPanelFrame>
        </ChatPageFrame>
      )}
    </ConversationProvider>
  )
}

type ConversationRecorderProps = { conversationId: string; onClose: () => void }

function ConversationRecorder(props: ConversationRecorderProps) {
  return <RecordChatEntry {...props} chatLoss={useChatLoss(props.conversationId)} />
}

function ConversationThread({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const navigate = useNavigate()
  const paths = useAppPaths()
  const query = useConversationQuery(conversationId)
  const { data: thread, isPending } = query
  const { local } = useSharedAttachments()!
  const { focusComposer } = useConversationComposer()
  const staged = useStagedUploads(conversationId)
  const isTurnActive = useIsTurnActive(conversationId)
  const title = useConversationTitle(conversationId, thread, t('untitled_chat'))
  const isRunActive = Boolean(thread?.activeRunId)
  const canAnswer = thread !== undefined && !isRunActive
  const explainRefusal = useEditingNotice()
  useConversationTabStatus(thread, title)
  useQueuedMessageSender(thread)
  useEffect(() => focusComposer(), [focusComposer])

  useWindowFileDrop((transfer) => {
    if (isRunActive) return explainRefusal()
    if (!thread && !isPending) return
    if (local.isAvailable) staged.stage([...transfer.files])
    else void filesFromDataTransfer(transfer).then(staged.stage)
  })

  return (
    <ChatColumn
      split={null}
      onClose={() => void navigate(paths.home)}
      title={
        isPending ? (
          <Skeleton aria-hidden className="h-4 w-40 rounded-full" />
        ) : (
          <ConversationTitle title={thread ? title : t('chat')} namingLabel={t('naming')} />
        )
      }
      isLoading={isPending}
      messages={thread ? <ThreadMessages thread={thread} /> : isPending && <ThreadLoading />}
      footer={
        <>
          <ConversationLocalAttachments
            conversationId={conversationId}
            className="scrollbar-thin max-h-40 justify-end overflow-y-auto"
          />
          <ConversationLeaveGuard conversationId={conversationId} />
          <ConversationNotices query={query} isBusy={isRunActive} />
          <QuestionsDock thread={thread} canAnswer={canAnswer && !isTurnActive} />
          <ThreadComposer conversationId={conversationId} canAnswer={canAnswer} staged={staged} />
        </>
      }
    />
  )
}
