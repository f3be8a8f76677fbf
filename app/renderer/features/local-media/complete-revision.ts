import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { EditorDocument, MediaReference, StoredMedia } from '@kavrix/editor-document'
import type { QueryClient } from '@tanstack/react-query'

import type { Domain } from '../../foundation/api/index.ts'
import { reportError } from '../../foundation/error-reporting/index.ts'
import {
  clipDocumentQueryOptions,
  clipQueryKeys,
  OlderEditorProjectError,
} from '../clip-documents/index.ts'
import { holderOf } from './document-holders.ts'
import { type LocalFileUpload, LocalMediaError, uploadLocalFiles } from './upload-local-files.ts'

type ProjectPlace = { domain: Domain; cache: QueryClient; projectId: string }

/** For a project that no editor holds. */
export type NameStoredMediaOf = (place: ProjectPlace, stored: StoredMedia) => Promise<number>

type CompletionOptions = ProjectPlace & {
  revision: number
  library: DesktopMediaBridge
  nameStoredMedia: NameStoredMediaOf
  signal: AbortSignal
  onProgress: LocalFileUpload['onProgress']
}

/**
 * The service renders only what it holds. The files of this computer that a revision uses are sent
 * there, and a new revision names them; until then the document stays as it was.
 */
export async function completeRevision(
  options: CompletionOptions,
): Promise<{ revision: number } | { failure: LocalMediaError['reason'] | 'not-saved' }> {
  const { projectId, revision, signal } = options
  const document = await readRevision(options)
  const references = document ? usedLocalMedia(document) : []
  if (references.length === 0) return { revision }
  let stored: StoredMedia
  try {
    stored = await uploadLocalFiles(references, options)
  } catch (error) {
    if (!(error instanceof LocalMediaError)) throw error
    reportError({ error, level: 'warning', tags: { uploads: 'render-media' } })
    return { failure: error.reason }
  }
  signal.throwIfAborted()
  const nameStored = holderOf(projectId) ?? options.nameStoredMedia.bind(undefined, options)
  try {
    return { revision: await nameStored(stored) }
  } catch (error) {
    reportError({ error, level: 'warning', tags: { uploads: 'render-media' } })
    return { failure: 'not-saved' }
  }
}

/** Nothing for a project of the older editor, which knew no files of a computer. */
async function readRevision({
  domain,
  cache,
  projectId,
  revision,
}: ProjectPlace & { revision: number }): Promise<EditorDocument | undefined> {
  const projects = domain.getProjectsContext()
  const project = await cache.ensureQueryData({
    queryKey: clipQueryKeys.project(projectId),
    queryFn: () => projects.get(projectId),
  })
  try {
    return await cache.fetchQuery(clipDocumentQueryOptions(projects, project, revision))
  } catch (error) {
    if (error instanceof OlderEditorProjectError) return undefined
    throw error
  }
}

/** A medium whose id stands nowhere in the project is not needed to render it. */
function usedLocalMedia({ media, project }: EditorDocument): MediaReference[] {
  const local = media.filter(({ source }) => source.type === 'local')
  if (local.length === 0) return []
  // What was cut is not drawn.
  const timeline = { ...project.timeline, cutMaterial: undefined }
  const text = JSON.stringify({ ...project, timeline })
  return local.filter(({ id }) => text.includes(JSON.stringify(id)))
}
