import { useQueryState } from 'nuqs'
import { useMemo } from 'react'

import { useConversationQuery } from '../../features/conversations/index.ts'
import { conversationProjectsOf, conversationResultOf } from './conversation-outputs.ts'

export type WorkspaceOutputs = ReturnType<typeof useWorkspaceOutputs>

export function useWorkspaceOutputs(conversationId: string) {
  const thread = useConversationQuery(conversationId)
  const { data } = thread
  const [clipId, setClipId] = useQueryState('clip', { history: 'push' })
  const projects = useMemo(() => (data ? conversationProjectsOf(data) : []), [data])
  const results = useMemo(() => projects.map(conversationResultOf), [projects])
  const index = Math.max(
    0,
    results.findIndex(({ id }) => id === clipId),
  )
  return {
    thread,
    results,
    selected: results[index] ?? null,
    selectedProject: projects[index] ?? null,
    select: (id: string) => void (id !== clipId && setClipId(id)),
    isGenerating: Boolean(data?.activeRunId),
  }
}
