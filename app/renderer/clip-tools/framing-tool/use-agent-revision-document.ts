/*
 * Loads the clip document at the revision that the assistant last delivered; while no revision is
 * known the query stays disabled, and -1 merely fills the options that need a number.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { useQuery } from '@tanstack/react-query'

import { clipDocumentQueryOptions, useAgentRevision } from '../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../foundation/api/index.ts'

/** The clip as the assistant last delivered it. */
export function useAgentRevisionDocument(project: Project): EditorDocument | undefined {
  const projects = useDomain().domain.getProjectsContext()
  const revision = useAgentRevision(project)
  return useQuery({
    ...clipDocumentQueryOptions(projects, project, revision ?? -1),
    enabled: revision !== undefined,
  }).data
}
