import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast, showUndoToast } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

/** Hides a result at once; the service hears of it when the offer to undo has gone. */
export function useDeleteResult({ collection, hideResult, showResult }: CollectionScreen) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.toast' })
  const deletion = useDeleteProject(collection.id)
  return ({ id, projectId }: CollectionResult): void => {
    if (!projectId) return
    hideResult(id)
    showUndoToast(t('deleted'), {
      label: t('undo'),
      onUndo: () => showResult(id),
      onCommit: () => deletion.mutate(projectId),
    })
  }
}

function useDeleteProject(collectionId: string) {
  const { t } = useTranslation('common', { keyPrefix: 'error' })
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: (projectId: string) =>
      domain.getCollectionContext().deleteProject(collectionId, projectId),
    onSuccess: () => {
      void cache.invalidateQueries({ queryKey: collectionProjectsQueryKey(collectionId) })
      void cache.invalidateQueries({ queryKey: collectionQueryKey(collectionId) })
    },
    onError: (error) => {
      console.error('Failed to delete project:', error)
      showToast({
        status: 'error',
        title: t('delete_error_title'),
        description: t('delete_error_description'),
      })
    },
  })
}
