/*
 * Opens the results of a conversation, or sends the reader on to the collection they belong to.
 * Loading, not-found and failed states are settled first, so the code after them can rely on the
 * conversation's data. What remains is handed to the workspace along with the selected project as
 * its subject.
 */
import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'

import { Button } from '../../design-system/index.ts'
import { isConversationNotFound } from '../../foundation/api/index.ts'
import { appPath, useAppLocale } from '../../foundation/locale/index.ts'
import { useDocumentTitle } from '../../shell/page/index.ts'
import { CollectionLoadingPage, UnavailablePage } from '../frame/index.ts'
import { ConversationWorkspace } from './conversation-workspace.tsx'
import { useWorkspaceOutputs } from './use-workspace-outputs.ts'

export function ConversationResultsRoute() {
  const { conversationId = '' } = useParams()
  // The key remounts the workspace for another conversation, so local state starts afresh.
  return <AssistantWorkspace key={conversationId} conversationId={conversationId} />
}

/** The results of a conversation that lie in no collection. */
function AssistantWorkspace({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation()
  const locale = useAppLocale()
  const outputs = useWorkspaceOutputs(conversationId)
  const { thread, selectedProject: project } = outputs
  const untitled = t('collection_v2:header.untitled')
  const name = thread.data?.title || untitled
  useDocumentTitle(thread.data && name)

  if (thread.isPending) return <CollectionLoadingPage />
  // This comes before the data check, so a conversation reported as not found is shown as such
  // even if older data is still cached.
  if (isConversationNotFound(thread.error))
    return <UnavailablePage title={t('assistant:thread.not_found')} />
  if (!thread.data) {
    return (
      <UnavailablePage title={t('assistant:thread.load_failed')}>
        <Button onClick={() => void thread.refetch()}>{t('assistant:try_again')}</Button>
      </UnavailablePage>
    )
  }
  // Every request of a chat may have made a collection of its own.
  const { collectionId } = project ?? thread.data
  if (collectionId) {
    // The selection travels along as the clip parameter. The redirect replaces the history entry,
    // so going back doesn't land on it again.
    const search = project ? `?${new URLSearchParams({ clip: project.projectId })}` : ''
    return <Navigate replace to={appPath('collection', { collectionId }, locale) + search} />
  }

  const subject = project && {
    projectId: project.projectId,
    kind: 'video' as const,
    title: project.title || untitled,
    revision: project.headRevision,
  }
  return (
    <ConversationWorkspace
      outputs={outputs}
      conversationId={conversationId}
      name={name}
      subject={subject}
    />
  )
}
