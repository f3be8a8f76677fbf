import type { EditorDocument } from '@kavrix/editor-document'
import { useQuery } from '@tanstack/react-query'

import { clipDocumentQueryOptions, clipQueryKeys } from '../../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../../foundation/api/index.ts'

/** The clip as the assistant last delivered it. */
export function useAgentRevisionDocument(project: Project): EditorDocument | undefined {
  const projects = useDomain().domain.getProjectsContext()
  const { data: revisions = [] } = useQuery({
    queryKey: clipQueryKeys.revisions(project.projectId),
    queryFn: () => projects.revisions(project.projectId),
    staleTime: Infinity,
  })
  const delivered = revisions
    .filter(({ author, revision }) => author === 'AGENT' && revision <= project.headRevision)
    .map(({ revision }) => revision)
  return useQuery({
    ...clipDocumentQueryOptions(projects, project, Math.max(-1, ...delivered)),
    enabled: delivered.length > 0,
  }).data
}
