import { useMemo } from 'react'
import { useLoaderData, useParams, useSearchParams } from 'react-router'

import { EditorPage, NativeEditorRoute } from '../../editor/opening/pages/index.ts'
import { appPath } from '../../foundation/locale/index.ts'
import { EditorExportAction } from '../../publishing/export-dialog/index.ts'
import type { EditorLoaderData } from './editor-loader.ts'

export function DesktopEditorRoute() {
  const { project, collectionId, projectName } = useLoaderData<EditorLoaderData>()
  const projectContext = useMemo(() => {
    if (!collectionId || projectName === null) return undefined
    const query = new URLSearchParams({ editor: project.id })
    return { projectName, renderHref: `${appPath('collection', { collectionId })}?${query}` }
  }, [collectionId, projectName, project.id])
  return (
    <NativeEditorRoute
      projectId={project.id}
      projectContext={projectContext}
      ServerExportMenu={EditorExportAction}
    />
  )
}

export function ProjectEditorRoute() {
  const { projectId } = useParams()
  const [query] = useSearchParams()
  return (
    <EditorPage
      projectId={projectId!}
      conversationId={query.get('conversation')}
      ServerExportMenu={EditorExportAction}
    />
  )
}
