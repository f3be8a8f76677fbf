import { useQuery } from '@tanstack/react-query'
import { useId } from 'react'

import { clipQueryKeys } from '../../../features/clip-documents/index.ts'
import { type Project, ProjectHeadMovedError, useDomain } from '../../../foundation/api/index.ts'
import { openDraft } from './open-draft.ts'

const RETRIES = 3

export function useDraftSessionQuery(project: Project, revision: number, headDocument: unknown) {
  const { domain } = useDomain()
  // The answer is the work as it was then: a later editor would write it over what came since.
  const mountId = useId()
  return useQuery({
    queryKey: [...clipQueryKeys.draftSession(project.projectId, revision), mountId],
    queryFn: () => openDraft(domain.getProjectsContext(), project, revision, headDocument),
    enabled: headDocument !== undefined,
    staleTime: 'static',
    gcTime: 1_000,
    retry: (failures, error) => !(error instanceof ProjectHeadMovedError) && failures < RETRIES,
  })
}
