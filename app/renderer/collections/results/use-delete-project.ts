import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { useDomain } from '../../foundation/api/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../shell/library/index.ts'
import { truncateTitle } from './truncate-title.ts'

type ProjectDeletion = {
  projectId: string
  collectionId: string
  projectName: string
  showSuccessToast?: boolean
}

export function useDeleteProject() {
  const { t } = useTranslation(['home', 'common'])
  const { domain } = useDomain()
  const cache = useQueryClient()
  return useMutation({
    mutationFn: ({ projectId, collectionId }: ProjectDeletion) =>
      domain.getCollectionContext().deleteProject(collectionId, projectId),
    onSuccess: (_, { collectionId, projectName, showSuccessToast = true }) => {
      void cache.invalidateQueries({ queryKey: collectionProjectsQueryKey(collectionId) })
      void cache.invalidateQueries({ queryKey: collectionQueryKey(collectionId) })
      if (!showSuccessToast) return
      showToast({
        status: 'success',
        title: t('projects.project_deleted'),
        description: t('projects.project_deleted_description', {
          projectName: truncateTitle(projectName),
        }),
      })
    },
    onError: (error) => {
      console.error('Failed to delete project:', error)
      showToast({
        status: 'error',
        title: t('common:error.delete_error_title'),
        description: t('common:error.delete_error_description'),
      })
    },
  })
}
