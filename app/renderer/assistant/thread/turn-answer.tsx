import { RotateCwIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import { ThinkingStatus } from '../../features/chat-kit/index.ts'
import {
  isTurnActive,
  type TurnFailure,
  type TurnRefusal,
  type TurnState,
  useConversationComposer,
  useResend,
  useTurn,
} from '../../features/conversations/index.ts'
import type { Conversation } from '../../foundation/api/index.ts'
import { MessageText } from '../message-text/index.ts'
import { AssistantMessageParts } from './assistant-message-parts.tsx'

const FINAL_FAILURES: readonly (TurnFailure | null)[] = ['busy', 'not_found', 'refused']

export function TurnAnswer({
  turn,
  thread,
  isThinkingShown,
}: {
  turn: TurnState
  thread: Conversation
  isThinkingShown: boolean
}) {
  const { t } = useTranslation('workspace')
  const text = useTurn(thread.conversationId)?.text ?? ''
  const { cards } = turn
  const isBusy = isTurnActive(turn)
  const showsText = text !== '' && !cards.some(({ type }) => type === 'brief')
  return (
    <>
      {isBusy && isThinkingShown && !text && cards.length === 0 && (
        <ThinkingStatus label={t('record_chat.thinking')} />
      )}
      {showsText && <MessageText text={text} isStreaming={isBusy} />}
      <AssistantMessageParts parts={cards} thread={thread} isMarkShown={showsText} />
      {!isBusy && <TurnEnding turn={turn} conversationId={thread.conversationId} />}
    </>
  )
}

function TurnEnding({
  turn: { status, failure, refusal, message },
  conversationId,
}: {
  turn: TurnState
  conversationId: string
}) {
  const { t, i18n } = useTranslation('assistant')
  const resend = useResend(conversationId)
  const { focusComposer } = useConversationComposer()
  const limit = refusal?.limit?.toLocaleString(i18n.language) ?? ''

  function retry(): void {
    // The button goes away, and would take the keyboard's place on the page with it.
    focusComposer()
    resend(message)
  }

  return (
    <div className="flex flex-col items-start gap-2 pl-8 text-body-2 transition-[opacity,translate] duration-200 ease-out starting:opacity-0 motion-safe:starting:translate-y-1">
      {status === 'interrupted' && (
        <p role="status" className="text-on-surface-muted">
          {t('thread.interrupted')}
        </p>
      )}
      {status === 'failed' && failure && (
        <p role="alert" className="text-error">
          {t(failureKeyOf(failure, refusal), { limit })}
        </p>
      )}
      {(status === 'interrupted' || !FINAL_FAILURES.includes(failure)) && (
        <Button variant="tinted" intent="basic" size="sm" onClick={retry}>
          <RotateCwIcon />
          {t('thread.retry')}
        </Button>
      )}
    </div>
  )
}

function failureKeyOf(failure: TurnFailure, refusal: TurnRefusal | null) {
  if (failure === 'not_found') return 'thread.not_found'
  if (failure !== 'refused' || !refusal?.reason) return `thread.failed.${failure}` as const
  switch (refusal.reason) {
    case 'part_count':
    case 'too_many_refs':
    case 'text_length':
    case 'file_name':
    case 'too_many_media':
      return refusal.limit === null
        ? 'thread.failed.refused'
        : (`thread.refused.${refusal.reason}` as const)
    case 'media_not_found':
      return 'thread.refused.media_not_found'
    default:
      return 'thread.refused.our_side'
  }
}
