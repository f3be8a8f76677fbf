/*
 * Loads a project and then the document of its head revision, and renders the tool with both. The
 * steps are nested components, because the second query needs the project from the first. Until
 * both have data, one shared placeholder shows a spinner, or a message with a retry button after a
 * failure.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, Spinner } from '../../design-system/index.ts'
import { useHeadClipDocument, useProjectQuery } from '../../features/clip-documents/index.ts'
import type { Project } from '../../foundation/api/index.ts'

type Content = (loaded: { project: Project; document: EditorDocument }) => ReactNode

/** Shows a tool once its project and head document are read. A later head never unmounts it. */
export function ClipDocumentLoader(props: { projectId: string; children: Content }) {
  const { data: project, isError, refetch } = useProjectQuery(props.projectId)
  // The error counts only while there is no project, so a failed later read leaves the tool on the
  // screen.
  if (!project) return <Unloaded onRetry={isError ? refetch : undefined} />
  return (
    <HeadLoader key={project.projectId} project={project}>
      {props.children}
    </HeadLoader>
  )
}

function HeadLoader({ project, children }: { project: Project; children: Content }) {
  // While a newer head is being read, the previous document stays in the data, so the placeholder
  // does not return.
  const head = useHeadClipDocument(project, project.headRevision, { keepsPreviousRevision: true })
  if (!head.data) return <Unloaded onRetry={head.isError ? head.refetch : undefined} />
  return children({ project, document: head.data })
}

/**
 * An undefined retry means that loading is still going on; a function means that it failed and can
 * be started again.
 */
function Unloaded({ onRetry }: { onRetry: (() => unknown) | undefined }) {
  const { t } = useTranslation('collection_v2')
  return (
    <div className="flex min-h-40 flex-1 flex-col items-center justify-center gap-3 p-6 text-center text-body-2 text-on-surface-muted">
      {onRetry ? (
        <>
          <p role="alert">{t('tool_gate.failed')}</p>
          <Button size="sm" variant="tinted" intent="basic" onClick={() => onRetry()}>
            {t('tool_gate.retry')}
          </Button>
        </>
      ) : (
        <Spinner size="md" label={t('tool_gate.loading')} />
      )}
    </div>
  )
}
