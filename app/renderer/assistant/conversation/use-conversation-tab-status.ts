/*
 * Feeds the browser tab's title with the conversation's name, its progress, the outcome of its
 * latest run and its number of replies.
 */
import { useTranslation } from 'react-i18next'

import type { Conversation } from '../../foundation/api/index.ts'
import { useTabTitleStatus } from '../../shell/page/index.ts'
import { isRunActive, useRunQuery } from '../run-state/index.ts'
import { runIdsOf } from '../thread/index.ts'

export function useConversationTabStatus(
  conversation: Conversation | undefined,
  title: string | null,
): void {
  const { t } = useTranslation('workspace')
  const { messages = [], activeRunId = null } = conversation ?? {}
  // The last run named in the messages wins, and activeRunId serves only when no message names
  // one: runs a and b in that order look up b.
  const status = useRunQuery(messages.flatMap(runIdsOf).at(-1) ?? activeRunId).data?.status
  useTabTitleStatus({
    name: conversation && (title ?? t('project.untitled_chat')),
    isWorking: activeRunId !== null || (status !== undefined && isRunActive(status)),
    outcome: status === 'SUCCEEDED' ? 'done' : status === 'FAILED' ? 'failed' : null,
    replies: conversation && messages.filter(({ role }) => role === 'ASSISTANT').length,
  })
}
