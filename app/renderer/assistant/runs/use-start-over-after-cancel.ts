import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { textMessageOf, useConversationSender } from '../../features/conversations/index.ts'
import { isRunFinished, startOverMessageId, type StartOverState } from '../run-state/index.ts'

/** Asks for the brief again when a run is cancelled before the person's eyes; true until it has come. */
export function useStartOverAfterCancel(
  status: string | undefined,
  startOver?: StartOverState | null,
): boolean {
  const { t } = useTranslation('assistant')
  const { send } = useConversationSender()
  const [wasActive, setWasActive] = useState(false)
  if (!wasActive && status && !isRunFinished(status)) setWasActive(true)

  const state = wasActive && status === 'CANCELLED' ? startOver : null
  const dueRunId = state?.isAwaitingRequest && state.isIdle ? state.runId : null
  const sentFor = useRef<string>(null)
  useEffect(() => {
    if (!dueRunId || sentFor.current === dueRunId) return
    sentFor.current = dueRunId
    send(textMessageOf(t('run.start_over_request'), startOverMessageId(dueRunId)))
  }, [dueRunId, send, t])
  return Boolean(state?.isAwaitingRequest || state?.isPreparing)
}
