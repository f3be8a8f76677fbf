import { useTranslation } from 'react-i18next'

import { showUndoToast } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { useDeleteProject } from './use-delete-project.ts'

/** Hides a result at once; the service hears of it when the offer to undo has gone. */
export function useDeleteResult({ collection, hideResult, showResult }: CollectionScreen) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.toast' })
  const deletion = useDeleteProject()
  return ({ id, projectId, title }: CollectionResult): void => {
    if (!projectId) return
    hideResult(id)
    const project = { projectId, collectionId: collection.id, projectName: title }
    showUndoToast(t('deleted'), {
      label: t('undo'),
      onUndo: () => showResult(id),
      onCommit: () => deletion.mutate({ ...project, showSuccessToast: false }),
    })
  }
}
