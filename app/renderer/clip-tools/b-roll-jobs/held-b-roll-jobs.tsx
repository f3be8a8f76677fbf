import { useQuery } from '@tanstack/react-query'
import { useEffect, useSyncExternalStore } from 'react'

import { ProjectNotFoundError, useDomain } from '../../foundation/api/index.ts'
import { BrollTrimDialog } from './b-roll-trim-dialog.tsx'
import { BrollUploadJobs } from './b-roll-upload-jobs.tsx'
import { heldBrolls } from './held-b-rolls.ts'

const DELETION_POLL_MS = 10_000

/** Stands above all pages: B-roll arrives in its clip, and asks its questions, wherever its owner is. */
export function HeldBrollJobs() {
  const { subscribe, getJobs, getTrims, getPreparing } = heldBrolls
  const jobs = useSyncExternalStore(subscribe, getJobs)
  const trims = useSyncExternalStore(subscribe, getTrims)
  const preparing = useSyncExternalStore(subscribe, getPreparing)
  const projectIds = new Set([...jobs, ...trims, ...preparing].map(({ projectId }) => projectId))
  return (
    <>
      {[...projectIds].map((projectId) => (
        <DropWithProject key={projectId} projectId={projectId} />
      ))}
      <BrollUploadJobs store={heldBrolls} />
      <BrollTrimDialog store={heldBrolls} />
    </>
  )
}

function DropWithProject({ projectId }: { projectId: string }) {
  const { domain } = useDomain()
  const { error } = useQuery({
    queryKey: ['b-roll-projects', projectId],
    queryFn: () => domain.getProjectsContext().get(projectId),
    retry: false,
    gcTime: 0,
    refetchInterval: DELETION_POLL_MS,
  })
  const isGone = error instanceof ProjectNotFoundError
  useEffect(() => {
    if (isGone) heldBrolls.drop(projectId)
  }, [isGone, projectId])
  return null
}
