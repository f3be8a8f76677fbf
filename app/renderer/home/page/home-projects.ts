import { useQuery } from '@tanstack/react-query'

import { type Project, useDomain } from '../../foundation/api/index.ts'
import { appPath, type Locale } from '../../foundation/locale/index.ts'

const HOME_PROJECT_LIMIT = 24
const RECENT_LIMIT = 8

export const HOME_PROJECT_TABS = ['mine', 'recent'] as const
export type HomeProjectTab = (typeof HOME_PROJECT_TABS)[number]

export function useHomeProjects() {
  const { domain } = useDomain()
  const { data, isPending, isLoadingError, refetch } = useQuery({
    queryKey: ['projects', 'list', 'home'],
    queryFn: () => domain.getProjectsContext().list({ limit: HOME_PROJECT_LIMIT }),
  })
  return {
    projects: data?.projects ?? [],
    isLoading: isPending,
    hasFailed: isLoadingError,
    retry: () => void refetch(),
  }
}

/** Clips that others have taken the place of are found among the results of their collection. */
export function filterHomeProjects<Tile extends Pick<Project, 'title' | 'updatedAt' | 'isEarlier'>>(
  tiles: readonly Tile[],
  tab: HomeProjectTab,
  search: string,
): Tile[] {
  const wanted = search.trim().toLowerCase()
  const kept = tiles.filter(
    ({ title, isEarlier }) => !isEarlier && title.toLowerCase().includes(wanted),
  )
  return tab === 'mine'
    ? kept
    : kept.sort((a, b) => b.updatedAt.localeCompare(a.updatedAt)).slice(0, RECENT_LIMIT)
}

/** A project is shown, and edited with all tools, among the results that it belongs to. */
export function homeProjectHref(
  { projectId, collectionId }: Pick<Project, 'projectId' | 'collectionId'>,
  locale: Locale,
): string {
  if (!collectionId) return appPath('project', { projectId }, locale)
  const query = new URLSearchParams({ clip: projectId })
  return `${appPath('collection', { collectionId }, locale)}?${query}`
}
