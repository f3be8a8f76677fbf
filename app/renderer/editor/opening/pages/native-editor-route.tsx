import { readStoredDocument } from '../../../features/clip-documents/index.ts'
import { useRestoreOriginal } from '../drafts/index.ts'
import { type OpenedProject, ProjectOpener } from '../project-opener.tsx'
import type { PageServices } from './native-editor-screen.tsx'
import { SavedProjectEditor } from './saved-project-editor.tsx'

type RouteServices = Omit<PageServices, 'documentProject'>

/** The full editor. */
export function NativeEditorRoute({
  projectId,
  ...services
}: RouteServices & { projectId: string }) {
  return (
    <ProjectOpener projectId={projectId} readDocument={readStoredDocument}>
      {(opened) => <RestorableEditor opened={opened} services={services} />}
    </ProjectOpener>
  )
}

function RestorableEditor(props: { opened: OpenedProject<unknown>; services: RouteServices }) {
  return <SavedProjectEditor {...props} onRestore={useRestoreOriginal(props.opened)} />
}
