import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import { useConversationComposer } from '../../../features/conversations/index.ts'
import { type AgentBrief, AssistantError } from '../../../foundation/api/index.ts'
import { useSingleRequest, useStartRun } from '../../run-state/index.ts'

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
  const { focusComposer } = useConversationComposer()
  const askOnce = useSingleRequest()
  const start = (editedBrief?: AgentBrief): void =>
    askOnce(() => {
      // The button goes away with the start, and the keyboard's place with it.
      focusComposer()
      return mutateAsync({ messageId, editedBrief }).catch((error: unknown) =>
        showToast({ status: 'danger', title: t(startErrorMessageOf(error)) }),
      )
    })
  return { start, isStarting: isPending }
}
