import {
  type Project,
  type ProjectsPage,
  type ProjectSummary,
  projectSummaryOf,
} from '@kavrix/service-records'
import { type RenderCapabilities, renderCapabilities } from '@kavrix/service-records'

import type { ApiTransport } from '../../api-transport.ts'
import { type PagedResult, pagesOf } from '../paging.ts'
import { path } from '../path.ts'
import { createProjectsContext } from './projects-context.ts'

const PAGE_LIMIT = 100

type ListFilter = { search: string } | { collectionId: string } | Record<string, never>

/** Projects in the form that list screens show. */
export function createProjectContext(api: Pick<ApiTransport, 'http'>) {
  const { http } = api
  const projects = createProjectsContext(api)

  const context = {
    /** All matching projects at once. */
    async getProjects({ folderId, query }: { folderId?: string; query?: string } = {}): Promise<
      PagedResult<ProjectSummary>
    > {
      const folderFilter: ListFilter = folderId ? { collectionId: folderId } : {}
      const found = await context.listFrom(query ? { search: query } : folderFilter)
      return {
        elements: found.map((project) => projectSummaryOf(project)),
        currentPage: 0,
        totalPages: 1,
        totalElements: found.length,
      }
    },

    async getProjectById(
      projectId: string,
      { shouldReadDocument = true }: { shouldReadDocument?: boolean } = {},
    ): Promise<ProjectSummary> {
      const project = await projects.get(projectId)
      if (!shouldReadDocument) return projectSummaryOf(project)
      return projectSummaryOf(project, await projects.readDocument(project.document.url))
    },

    async updateProject(projectId: string, { name }: { name?: string }): Promise<ProjectSummary> {
      const renamed = name === undefined ? null : await context.rename(projectId, name)
      return renamed ? projectSummaryOf(renamed) : context.getProjectById(projectId)
    },

    deleteProject: projects.remove,

    getRenderCapabilities: async (projectId: string): Promise<RenderCapabilities> =>
      renderCapabilities(await projects.get(projectId)),

    async listFrom(filter: ListFilter, firstCursor?: string): Promise<Project[]> {
      const pages = pagesOf(async (cursor = firstCursor) => {
        const query = { ...filter, cursor, limit: PAGE_LIMIT }
        return (await http.get<ProjectsPage>('projects', { query })).data
      })
      return (await Array.fromAsync(pages)).flatMap((page) => page.projects)
    },

    /** Null when the service answers without the project. */
    rename: async (projectId: string, title: string): Promise<Project | null> =>
      (await http.patch<Project | null>(path`projects/${projectId}`, { title })).data,
  }
  return context
}
