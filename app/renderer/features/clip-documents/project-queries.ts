import { type EditorDocument, readEditorDocument } from '@kavrix/editor-document'
import {
  keepPreviousData,
  type QueryClient,
  queryOptions,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query'
import { useCallback, useSyncExternalStore } from 'react'

import {
  type Domain,
  type Project,
  type ProjectsContext,
  useDomain,
} from '../../foundation/api/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'

/** Only the editor can open such a project, until it has saved it once. */
export class OlderEditorProjectError extends Error {
  override readonly name = 'OlderEditorProjectError'
}

export function useProjectQuery(projectId: string, { enabled = true } = {}) {
  const { domain } = useDomain()
  const get = (id: string) => domain.getProjectsContext().get(id)
  return useQuery({ ...projectQueryOptions({ get }, projectId), enabled })
}

export const projectQueryOptions = (projects: Pick<ProjectsContext, 'get'>, projectId: string) =>
  queryOptions({
    queryKey: clipQueryKeys.project(projectId),
    queryFn: () => projects.get(projectId),
  })

export function clipDocumentQueryOptions(
  projects: ProjectsContext,
  project: Project,
  revision: number,
) {
  return queryOptions({
    queryKey: clipQueryKeys.document(project.projectId, revision),
    queryFn: async ({ signal }) => {
      const stored = await readStoredDocument(projects, project, revision, signal)
      if (stored instanceof Object && !Array.isArray(stored) && !('format' in stored)) {
        throw new OlderEditorProjectError('The document is one of the older editor')
      }
      return readEditorDocument(stored)
    },
    staleTime: Infinity,
  })
}

export type SavedClip = {
  domain: Domain
  cache: QueryClient
  projectId: string
  revision: number
}

/** Nothing for a project of the older editor. */
export async function readSavedClip({
  domain,
  cache,
  projectId,
  revision,
}: SavedClip): Promise<EditorDocument | undefined> {
  const projects = domain.getProjectsContext()
  const project = await cache.ensureQueryData(projectQueryOptions(projects, projectId))
  try {
    return await cache.fetchQuery(clipDocumentQueryOptions(projects, project, revision))
  } catch (error) {
    if (error instanceof OlderEditorProjectError) return undefined
    throw error
  }
}

export function useHeadClipDocument(
  project: Project,
  revision: number,
  { keepsPreviousRevision = false } = {},
) {
  const { domain } = useDomain()
  return useQuery({
    ...clipDocumentQueryOptions(domain.getProjectsContext(), project, revision),
    placeholderData: keepsPreviousRevision ? keepPreviousData : undefined,
  })
}

/** Whether a project has turned out to be one for the editor alone. Reads nothing by itself. */
export function useNeedsEditor(projectId: string | null): boolean {
  const cache = useQueryClient().getQueryCache()
  const subscribe = useCallback((listener: () => void) => cache.subscribe(listener), [cache])
  return useSyncExternalStore(subscribe, () =>
    cache
      .findAll({ queryKey: clipQueryKeys.documents(projectId ?? '') })
      .some(({ state }) => state.error instanceof OlderEditorProjectError),
  )
}

/** What a revision holds, in whatever format. */
export async function readStoredDocument(
  projects: ProjectsContext,
  project: Project,
  revision: number,
  signal?: AbortSignal,
): Promise<unknown> {
  const isExpired = !(Date.parse(project.document.expiresAt ?? '') > Date.now())
  const current =
    revision === project.headRevision && isExpired ? await projects.get(project.projectId) : project
  // The fresh record may already name a newer head.
  const { document } =
    revision === current.headRevision
      ? current
      : await projects.revision(project.projectId, revision)
  return projects.readDocument(document.url, signal)
}
