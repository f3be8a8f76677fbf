import type { EditorDocument } from '@kavrix/editor-document'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'

import { clipDocumentQueryOptions } from '../../../features/clip-documents/index.ts'
import { useConversationQuery } from '../../../features/conversations/index.ts'
import { type Conversation, useDomain } from '../../../foundation/api/index.ts'
import { useAppLocale } from '../../../foundation/locale/index.ts'
import { useUser } from '../../../foundation/session/index.ts'
import {
  createEditorMediaResolver,
  documentStoragePaths,
  preferLocalFiles,
} from '../../media-resolution/index.ts'
import { useLocalOriginals } from '../../saved-project/index.ts'
import { type OpenedProject, ProjectOpener } from '../project-opener.tsx'
import { ProjectViewError, resultPathOf } from '../project-view/index.ts'
import { EditorScreen } from '../screens/index.ts'
import {
  NativeEditorScreen,
  type PageServices,
  usePlatformServices,
} from './native-editor-screen.tsx'
import { projectFactsOf } from './project-facts.ts'
import { useDebouncedRename } from './use-debounced-rename.ts'
import { useEditorMediaLibrary } from './use-editor-media-library.ts'

type EditorPageProps = Pick<PageServices, 'ServerExportMenu'> & {
  projectId: string
  conversationId: string | null
}

/** The editor as a mode of a conversation's project. */
export function EditorPage({ projectId, ...props }: EditorPageProps) {
  const cache = useQueryClient()
  const { data: thread } = useConversationQuery(props.conversationId)
  return (
    <ProjectOpener
      projectId={projectId}
      readDocument={(...revision) => cache.fetchQuery(clipDocumentQueryOptions(...revision))}
      unavailable={<ProjectViewError projectId={projectId} />}
    >
      {(opened) => <EditorPageBody {...props} opened={opened} thread={thread} />}
    </ProjectOpener>
  )
}

type EditorPageBodyProps = Omit<EditorPageProps, 'projectId'> & {
  opened: OpenedProject<EditorDocument>
  thread: Conversation | undefined
}

function EditorPageBody({ opened, conversationId, thread, ServerExportMenu }: EditorPageBodyProps) {
  const { project, document, draft } = opened
  const { projectId } = project
  const { domain } = useDomain()
  const { user } = useUser()
  const locale = useAppLocale()
  const { mediaStorage } = usePlatformServices()
  const originals = useLocalOriginals(useMemo(() => documentStoragePaths(document), [document]))
  const resolver = useMemo(
    () =>
      originals &&
      preferLocalFiles(originals.byPath, createEditorMediaResolver(domain, mediaStorage)),
    [originals, domain, mediaStorage],
  )
  const library = useEditorMediaLibrary(user?.id ?? null, thread?.media)
  const documentProject = useMemo(() => ({ library }), [library])
  const projectName = thread?.title ?? project.title
  const projectContext = useMemo(
    () =>
      conversationId
        ? { projectName, renderHref: resultPathOf(conversationId, projectId, locale) }
        : undefined,
    [conversationId, projectName, projectId, locale],
  )
  const renameProject = useDebouncedRename(projectId)

  if (!originals || !resolver) return <EditorScreen />
  return (
    <NativeEditorScreen
      {...projectFactsOf(project)}
      ServerExportMenu={ServerExportMenu}
      projectContext={projectContext}
      documentProject={documentProject}
      document={document}
      draft={draft}
      renameProject={renameProject}
      clipSourceHashes={originals.contentHashes}
      isClipSourceUnknown={originals.isUnknown}
      resolveMediaReferences={resolver}
    />
  )
}
