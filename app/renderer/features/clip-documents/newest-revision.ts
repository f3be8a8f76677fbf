import type { QueryClient } from '@tanstack/react-query'

import type { Domain, Project } from '../../foundation/api/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'
import { whenClipSaved } from './save-queue.ts'

/** The clip as it is now, once that is saved; what is changed meanwhile comes later. */
export async function saveNewestRevision(
  { domain, cache }: { domain: Domain; cache: QueryClient },
  projectId: string,
): Promise<number> {
  const revision = await whenClipSaved(projectId)
  if (revision !== undefined) return revision
  const known = cache.getQueryData<Project>(clipQueryKeys.project(projectId))
  return (known ?? (await domain.getProjectsContext().get(projectId))).headRevision
}
