import { useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { type AgentBrief, AssistantError } from '../../../foundation/api/index.ts'
import { useStartRun } from '../../run-state/index.ts'

function startErrorMessageOf(error: unknown) {
  if (!(error instanceof AssistantError)) return 'brief.start_failed'
  if (['ConversationBusy', 'TurnInProgressException'].includes(error.code))
    return 'brief.start_busy'
  if (['AgentRunMediaNotFoundException', 'AgentRunMediaNotUsableException'].includes(error.code))
    return 'brief.start_media_unavailable'
  return error.status === 400 ? 'brief.start_rejected' : 'brief.start_failed'
}

export function useBriefStart(conversationId: string, messageId: string) {
  const { t } = useTranslation('assistant')
  const { mutateAsync, isPending } = useStartRun(conversationId)
  // The second press of a double click may come before the next render.
  const isUnderWay = useRef(false)
  const start = (editedBrief?: AgentBrief): void => {
    if (isUnderWay.current) return
    isUnderWay.current = true
    void mutateAsync({ messageId, editedBrief })
      .catch((error: unknown) =>
        showToast({ status: 'danger', title: t(startErrorMessageOf(error)) }),
      )
      .finally(() => (isUnderWay.current = false))
  }
  return { start, isStarting: isPending }
}
