import { useMutation, useQueryClient } from '@tanstack/react-query'

import { flushClipSaves } from '../../features/clip-documents/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey } from '../../shell/library/index.ts'
import type { ClipDocumentEdit } from './clip-document-store.ts'
import { editClipDocument } from './edit-clip-document.ts'

type ClipEditRequest = { projectId: string; collectionId: string; edit: ClipDocumentEdit }

/**
 * A change that is saved at once. It fails only when the document cannot be read: from there on the
 * store reports and retries.
 */
export function useEditClipDocument() {
  const cache = useQueryClient()
  const { domain } = useDomain()
  return useMutation({
    async mutationFn({ projectId, edit }: ClipEditRequest) {
      if (await editClipDocument({ cache, domain, projectId }, edit)) {
        await flushClipSaves(projectId)
      }
    },
    onSettled: (_data, _error, { collectionId }) =>
      void cache.invalidateQueries({ queryKey: collectionProjectsQueryKey(collectionId) }),
  })
}
