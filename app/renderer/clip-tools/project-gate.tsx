import type { EditorDocument } from '@kavrix/editor-document'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Spinner } from '../design-system/index.ts'
import { useHeadClipDocument, useProjectQuery } from '../features/clip-documents/index.ts'
import type { Project } from '../foundation/api/index.ts'

type RenderTool = (project: Project, document: EditorDocument) => ReactNode

/** Shows a tool once its project and the project's head document are there. */
export function ProjectGate({ projectId, children }: { projectId: string; children: RenderTool }) {
  const { data: project, isError, refetch } = useProjectQuery(projectId)
  if (!project) return <Waiting hasFailed={isError} onRetry={() => void refetch()} />
  return (
    <ClipDocumentGate key={project.projectId} project={project}>
      {children}
    </ClipDocumentGate>
  )
}

function ClipDocumentGate({ project, children }: { project: Project; children: RenderTool }) {
  // Every save moves the head; the tool must not be torn down meanwhile.
  const { data, isError, refetch } = useHeadClipDocument(project, project.headRevision, {
    keepsPreviousRevision: true,
  })
  // One that is still being made has no revision yet, and shows when it does.
  const hasFailed = isError && project.headRevision > 0
  if (!data) return <Waiting hasFailed={hasFailed} onRetry={() => void refetch()} />
  return children(project, data)
}

function Waiting({ hasFailed, onRetry }: { hasFailed: boolean; onRetry: () => void }) {
  const { t } = useTranslation('collection_v2')
  return (
    <div className="flex min-h-40 flex-1 flex-col items-center justify-center gap-3 p-6 text-center text-body-2 text-on-surface-muted">
      {hasFailed ? (
        <>
          <p role="alert">{t('tool_gate.failed')}</p>
          <Button size="sm" variant="tinted" intent="basic" onClick={onRetry}>
            {t('player.retry')}
          </Button>
        </>
      ) : (
        <Spinner size="md" label={t('tool_gate.loading')} />
      )}
    </div>
  )
}
