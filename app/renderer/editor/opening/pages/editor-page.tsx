import { useMemo } from 'react'

import { readStoredDocument } from '../../../features/clip-documents/index.ts'
import { useConversationQuery } from '../../../features/conversations/index.ts'
import type { Conversation } from '../../../foundation/api/index.ts'
import { useAppLocale } from '../../../foundation/locale/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import { type OpenedProject, ProjectOpener } from '../project-opener.tsx'
import { ProjectViewError, resultPathOf } from '../project-view/index.ts'
import type { PageServices } from './native-editor-screen.tsx'
import { SavedProjectEditor } from './saved-project-editor.tsx'
import { useEditorMediaLibrary } from './use-editor-media-library.ts'

type EditorPageProps = Pick<PageServices, 'ServerExportMenu'> & {
  projectId: string
  conversationId: string | null
}

/** The editor as a mode of a conversation's project. */
export function EditorPage({ projectId, ...props }: EditorPageProps) {
  const { data: thread } = useConversationQuery(props.conversationId)
  return (
    <ProjectOpener
      projectId={projectId}
      readDocument={readStoredDocument}
      unavailable={<ProjectViewError projectId={projectId} />}
    >
      {(opened) => <EditorPageBody {...props} opened={opened} thread={thread} />}
    </ProjectOpener>
  )
}

type EditorPageBodyProps = Omit<EditorPageProps, 'projectId'> & {
  opened: OpenedProject<unknown>
  thread: Conversation | undefined
}

function EditorPageBody({ opened, conversationId, thread, ServerExportMenu }: EditorPageBodyProps) {
  const { projectId, title } = opened.project
  const { user } = useUser()
  const locale = useAppLocale()
  const library = useEditorMediaLibrary(user?.id ?? null, thread?.media)
  const documentProject = useMemo(() => ({ library }), [library])
  const projectName = thread?.title ?? title
  const projectContext = useMemo(
    () =>
      conversationId
        ? { projectName, renderHref: resultPathOf(conversationId, projectId, locale) }
        : undefined,
    [conversationId, projectName, projectId, locale],
  )
  const services = { ServerExportMenu, projectContext, documentProject }
  return <SavedProjectEditor opened={opened} services={services} />
}
