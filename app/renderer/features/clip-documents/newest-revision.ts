import type { QueryClient } from '@tanstack/react-query'

import type { Domain, Project } from '../../foundation/api/index.ts'
import { whenAllArrived } from '../clip-arrivals/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'
import { whenClipSaved } from './save-queue.ts'

type SaveRevision = () => Promise<number>

const editors = new Map<string, SaveRevision>()

/** For an open editor, whose changes are in no revision until it makes one. */
export function offerNewestRevision(projectId: string, save: SaveRevision): () => void {
  editors.set(projectId, save)
  return () => {
    if (editors.get(projectId) === save) editors.delete(projectId)
  }
}

/**
 * The clip as it is now, with all that is on its way into it, once that is saved; what is changed
 * meanwhile comes later.
 */
export async function saveNewestRevision(
  { domain, cache }: { domain: Domain; cache: QueryClient },
  projectId: string,
): Promise<number> {
  await whenAllArrived(projectId)
  const revision = await (editors.get(projectId)?.() ?? whenClipSaved(projectId))
  if (revision !== undefined) return revision
  const known = cache.getQueryData<Project>(clipQueryKeys.project(projectId))
  return (known ?? (await domain.getProjectsContext().get(projectId))).headRevision
}
