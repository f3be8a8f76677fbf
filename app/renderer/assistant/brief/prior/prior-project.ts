import { useQuery } from '@tanstack/react-query'
import { useMemo, useSyncExternalStore } from 'react'

import { type ProjectsPage, useDomain } from '../../../foundation/api/index.ts'
import type { PriorProjectRef } from '../draft/index.ts'

const GALLERY_LIMIT = 48

export type PriorProject = ProjectsPage['projects'][number]
type PriorProjectPick =
  | { kind: 'last' }
  | { kind: 'picked'; prior: PriorProjectRef }
  | { kind: 'none' }

const LAST: PriorProjectPick = { kind: 'last' }
const NO_PROJECTS: PriorProject[] = []

const picks = new Map<string, PriorProjectPick>()
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function setPriorProjectPick(conversationId: string, pick: PriorProjectPick): void {
  picks.set(conversationId, pick)
  for (const listener of listeners) listener()
}

export const priorRefOf = ({ projectId, headRevision }: PriorProject): PriorProjectRef => ({
  projectId,
  revision: headRevision,
})

function resolvePriorPick(
  pick: PriorProjectPick,
  [newest]: PriorProject[],
): PriorProjectRef | null {
  if (pick.kind === 'picked') return pick.prior
  return pick.kind === 'last' && newest ? priorRefOf(newest) : null
}

const galleryOf = ({ projects }: ProjectsPage): PriorProject[] =>
  projects
    .filter(({ originRunId, status }) => originRunId && status === 'READY')
    .sort((a, b) => (a.createdAt < b.createdAt ? 1 : -1))

/**
 * The earlier edits that a new one can follow, newest first, and the one that this conversation
 * follows: that which was picked, or else `named` in it.
 */
export function usePriorProject(
  conversationId: string,
  isEnabled: boolean,
  named?: PriorProjectRef | null,
) {
  const { domain } = useDomain()
  const { data: projects = NO_PROJECTS, isPending } = useQuery({
    queryKey: ['projects', 'list', 'prior-gallery'],
    queryFn: () => domain.getProjectsContext().list({ limit: GALLERY_LIMIT, type: 'VIDEO_EDIT' }),
    select: galleryOf,
    enabled: isEnabled,
  })
  const pick = useSyncExternalStore(subscribe, () => picks.get(conversationId) ?? LAST)
  const prior = useMemo(
    () => (pick.kind === 'last' && named) || resolvePriorPick(pick, projects),
    [pick, named, projects],
  )
  // The newest one is selected before anybody has looked at it.
  const picked =
    pick.kind === 'picked'
      ? projects.find(({ projectId }) => projectId === pick.prior.projectId)
      : undefined
  return {
    projects,
    prior,
    picked,
    isAnswered: pick.kind !== 'last',
    isResolving: isEnabled && isPending,
  }
}
