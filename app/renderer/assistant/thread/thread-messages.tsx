import { memo, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ChatBubble, RevealedText } from '../../features/chat-kit/index.ts'
import { useConversationUploads, useTurnWithoutText } from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import {
  briefRunStatesOf,
  type BriefRunStates,
  isStartingRunId,
  type StartOverState,
  startOverStateOf,
} from '../run-state/index.ts'
import { AssistantMessageParts } from './assistant-message-parts.tsx'
import {
  isStartOverRow,
  runIdsOf,
  storedRowsOf,
  type ThreadRow,
  unstoredRowsOf,
} from './thread-rows.ts'
import { TurnAnswer } from './turn-answer.tsx'
import { PendingMediaRow, UserMessage } from './user-message.tsx'

export function ThreadMessages({ thread }: { thread: Conversation }) {
  const { t } = useTranslation('workspace')
  const { conversationId, messages } = thread
  const turn = useTurnWithoutText(conversationId)
  const { batches, items, queuedMessages } = useConversationUploads()
  // Stored rows keep their identity, so that a streamed piece or a step of an upload redraws none of them.
  const stored = useMemo(() => storedRowsOf(messages ?? []), [messages])
  const briefStates = useMemo(() => briefRunStatesOf(thread), [thread])
  const startOver = startOverStateOf(thread, turn)
  const rows = [
    ...stored,
    ...unstoredRowsOf({
      messages: messages ?? [],
      batches,
      items,
      queued: queuedMessages.get(conversationId),
      turn,
    }),
  ]
  const [firstCount] = useState(rows.length)

  if (rows.length === 0)
    return (
      <div className="text-on-surface-muted">
        <RevealedText text={t('project.chat_intro')} isStreaming />
      </div>
    )
  const lastRunRow = rows.findLast(
    (row) => row.kind === 'message' && runIdsOf(row.message).length > 0,
  )
  return rows.map((row, index) => (
    <ThreadRowView
      key={row.key}
      row={row}
      thread={thread}
      isNew={index >= firstCount}
      briefStates={briefStates}
      startOver={row === lastRunRow ? startOver : null}
    />
  ))
}

type RowProps = {
  row: ThreadRow
  thread: Conversation
  briefStates: BriefRunStates
  startOver: StartOverState | null
}

const ThreadRowView = memo(function ThreadRowView({
  isNew,
  ...props
}: RowProps & { isNew: boolean }) {
  const { row } = props
  const isAssistant =
    row.kind === 'turn-answer' || (row.kind === 'message' && row.message.role === 'ASSISTANT')
  const isRevealed =
    isStartOverRow(row) ||
    row.kind === 'turn-question' ||
    (row.kind === 'message' && runIdsOf(row.message).some(isStartingRunId))
  return (
    <ChatBubble from={isAssistant ? 'ai' : 'user'} isNew={isNew} isRevealed={isNew && isRevealed}>
      <RowContent {...props} />
    </ChatBubble>
  )
})

function RowContent({ row, thread, briefStates, startOver }: RowProps) {
  if (row.kind === 'pending-media') return <PendingMediaRow batch={row.batch} items={row.items} />
  if (row.kind === 'turn-answer')
    return <TurnAnswer turn={row.turn} thread={thread} isThinkingShown={!isStartOverRow(row)} />
  if (row.kind !== 'message' || row.message.role === 'USER')
    return <UserMessage parts={row.message.parts} media={thread.media} />
  return (
    <AssistantMessageParts
      parts={row.message.parts}
      thread={thread}
      stored={{ messageId: row.message.messageId, startOver, ...briefStates }}
    />
  )
}
