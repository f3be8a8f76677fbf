import { readEditorDocument } from '@kavrix/editor-document'
import { useQuery } from '@tanstack/react-query'

import { clipQueryKeys } from '../../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../../foundation/api/index.ts'
import { hookTextRef, hookTextWithoutPreset, textHookRef } from '../headline/index.ts'

/** The headline of the assistant's latest revision, when it has a look of its own. */
export function useOriginalHook(project: Project, enabled: boolean) {
  const { domain } = useDomain()
  const { projectId } = project
  return useQuery({
    queryKey: clipQueryKeys.originalHook(projectId),
    async queryFn({ signal }) {
      const projects = domain.getProjectsContext()
      const byAgent = (await projects.revisions(projectId)).filter(
        ({ author }) => author === 'AGENT',
      )
      if (byAgent.length === 0) return null
      const latest = Math.max(...byAgent.map(({ revision }) => revision))
      const { url } = (await projects.revision(projectId, latest)).document
      const document = readEditorDocument(await projects.readDocument(url, signal))
      return hookTextWithoutPreset(document, hookTextRef(document, textHookRef(project)))
    },
    enabled,
    staleTime: Infinity,
  })
}
