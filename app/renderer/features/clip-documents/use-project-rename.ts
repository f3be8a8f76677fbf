import { useQueryClient } from '@tanstack/react-query'

import { type Project, useDomain } from '../../foundation/api/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'

/** A name that can't be saved is no reason to stop anybody's work. */
export function useProjectRename(projectId: string): (name: string) => Promise<void> {
  const { domain } = useDomain()
  const cache = useQueryClient()
  return async (name) => {
    try {
      await domain.getProjectContext().updateProject(projectId, { name })
      cache.setQueryData<Project>(
        clipQueryKeys.project(projectId),
        (project) => project && { ...project, title: name },
      )
    } catch (error) {
      console.error('Failed to rename project:', error)
    }
  }
}
