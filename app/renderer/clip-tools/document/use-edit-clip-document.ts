import { useMutation, useQueryClient } from '@tanstack/react-query'

import {
  clipDocumentQueryOptions,
  clipQueryKeys,
  flushClipSaves,
} from '../../features/clip-documents/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey } from '../../shell/library/query-keys.ts'
import type { ClipDocumentEdit } from './clip-document-store.ts'
import { useClipDocumentStores } from './use-clip-document.ts'

type ClipEditRequest = { projectId: string; collectionId: string; edit: ClipDocumentEdit }

/**
 * A change that is saved at once, for a project that no screen need show. It fails only when the
 * document cannot be read: from there on the store reports and retries.
 */
export function useEditClipDocument() {
  const client = useQueryClient()
  const { domain } = useDomain()
  const storeOf = useClipDocumentStores()
  return useMutation({
    async mutationFn({ projectId, edit }: ClipEditRequest) {
      const projects = domain.getProjectsContext()
      const project = await client.ensureQueryData({
        queryKey: clipQueryKeys.project(projectId),
        queryFn: () => projects.get(projectId),
      })
      await client.ensureQueryData(
        clipDocumentQueryOptions(projects, project, project.headRevision),
      )
      const store = storeOf(projectId)
      await store.restore(project)
      if (store.change(edit)) await flushClipSaves(projectId)
    },
    onSettled: (_data, _error, { collectionId }) =>
      void client.invalidateQueries({ queryKey: collectionProjectsQueryKey(collectionId) }),
  })
}
