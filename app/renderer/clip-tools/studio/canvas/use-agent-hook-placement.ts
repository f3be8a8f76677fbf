import type { EditorDocument } from '@kavrix/editor-document'
import { useEffect, useRef } from 'react'

import { useAgentRevision } from '../../../features/clip-documents/index.ts'
import type { Project } from '../../../foundation/api/index.ts'
import type { useClipDocument } from '../../document/index.ts'
import { hookTextRef, replaceHookTextIfHigh, textHookRef } from '../../hook/index.ts'

/**
 * Moves the headline of a revision by the assistant clear of the speaker, once. One that stands lower
 * was put there to hide no face.
 */
export function useAgentHookPlacement(
  project: Project,
  saved: EditorDocument,
  { shown, change, isRestored }: ReturnType<typeof useClipDocument>,
): void {
  const isByAgent = useAgentRevision(project) === project.headRevision
  // Before the local copy is back, this change would take its place.
  const applies = isRestored && isByAgent && shown === saved
  const placed = useRef(new Set<string>())

  useEffect(() => {
    if (!applies || placed.current.has(project.projectId)) return
    placed.current.add(project.projectId)
    change((document) =>
      replaceHookTextIfHigh(document, document, hookTextRef(document, textHookRef(project))),
    )
  }, [applies, project, change])
}
