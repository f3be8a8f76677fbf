import { projectAnalyticsProps } from '../../../foundation/analytics/index.ts'
import type { Project } from '../../../foundation/api/index.ts'

/** What the editor is told of the service's record. */
export function projectFactsOf({ projectId, title, posterUrl, type, collectionId }: Project) {
  return {
    storageProjectId: projectId,
    name: title,
    posterUrl: posterUrl ?? undefined,
    exportedProject: projectAnalyticsProps({
      projectId,
      type: type === 'CLIP' ? 'CLIP' : 'VIDEO_EDIT',
      collectionId,
    }),
  }
}
