import { type QueryClient, useQueryClient } from '@tanstack/react-query'

import { type Conversation, type Project, useDomain } from '../../foundation/api/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'

/** Tells whether the name was saved: one that can't be is no reason to stop anybody's work. */
export function useProjectRename(projectId: string): (name: string) => Promise<boolean> {
  const { domain } = useDomain()
  const cache = useQueryClient()
  return async (name) => {
    try {
      await domain.getProjectContext().updateProject(projectId, { name })
      showNewName(cache, projectId, name)
      return true
    } catch (error) {
      console.error('Failed to rename project:', error)
      return false
    }
  }
}

/** Chats list their clips by themselves. */
function showNewName(cache: QueryClient, projectId: string, title: string): void {
  const renamed = (project: Project): Project => ({ ...project, title, isNamed: true })
  cache.setQueryData<Project>(
    clipQueryKeys.project(projectId),
    (project) => project && renamed(project),
  )
  cache.setQueriesData<Conversation>({ queryKey: clipQueryKeys.conversations }, (conversation) => {
    const project = conversation?.projects?.[projectId]
    if (!project) return conversation
    const projects = { ...conversation.projects, [projectId]: renamed(project) }
    return { ...conversation, projects }
  })
}
