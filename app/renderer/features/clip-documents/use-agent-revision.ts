import { useQuery } from '@tanstack/react-query'

import { type Project, useDomain } from '../../foundation/api/index.ts'
import { clipQueryKeys } from './clip-query-keys.ts'

/** The revision that the assistant delivered last, once it is known that there is one. */
export function useAgentRevision({ projectId, headRevision }: Project): number | undefined {
  const { domain } = useDomain()
  const { data: revisions = [] } = useQuery({
    // The assistant may have delivered again whenever the head moves.
    queryKey: [...clipQueryKeys.revisions(projectId), headRevision],
    queryFn: () => domain.getProjectsContext().revisions(projectId),
    staleTime: Infinity,
    placeholderData: (earlier, query) => (query?.queryKey[1] === projectId ? earlier : undefined),
  })
  const delivered = revisions
    .filter(({ author, revision }) => author === 'AGENT' && revision <= headRevision)
    .map(({ revision }) => revision)
  return delivered.length > 0 ? Math.max(...delivered) : undefined
}
