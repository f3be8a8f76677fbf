import type { EditorDocument } from '@kavrix/editor-document'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button, Skeleton } from '../../design-system/index.ts'
import { DocumentPlayerView, useDocumentPlayer } from '../../editor/players/player/index.ts'
import { useHeadClipDocument, useProjectQuery } from '../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../foundation/api/index.ts'
import { useUser } from '../../foundation/session/index.ts'

export function WorkspaceResultStage({ projectId }: { projectId: string }) {
  const { data: project, isError, refetch } = useProjectQuery(projectId)
  return (
    <div className="flex min-w-0 flex-1 flex-col items-center justify-center-safe overflow-y-auto p-4">
      {project ? (
        <HeadDocument key={`${projectId} ${project.headRevision}`} project={project} />
      ) : (
        <Unread isError={isError} onRetry={() => void refetch()} />
      )}
    </div>
  )
}

function HeadDocument({ project }: { project: Project }) {
  const { data, isError, refetch } = useHeadClipDocument(project, project.headRevision)
  if (!data) return <Unread isError={isError} onRetry={() => void refetch()} />
  return <Player project={project} document={data} />
}

function Player({ project, document }: { project: Project; document: EditorDocument }) {
  const { domain } = useDomain()
  const { user } = useUser()
  const resolveMedia = useMemo(() => domain.getMediaContext().resolve, [domain])
  const { projectId, posterUrl } = project
  const player = useDocumentPlayer({ projectId, document, resolveMedia, user })
  return <DocumentPlayerView player={player} posterUrl={posterUrl} />
}

function Unread({ isError, onRetry }: { isError: boolean; onRetry: () => void }) {
  const { t } = useTranslation('projects')
  // Below it the controls' room is kept.
  if (!isError)
    return (
      <Skeleton className="mb-12 shrink-0 aspect-9/16 h-[55vh] rounded-extra-large lg:h-[70vh]" />
    )
  return (
    <AlertBanner intent="danger" className="w-full max-w-md">
      <span className="flex-1">{t('view.document_failed')}</span>
      <Button size="sm" variant="ghost" intent="danger" onClick={onRetry}>
        {t('try_again')}
      </Button>
    </AlertBanner>
  )
}
