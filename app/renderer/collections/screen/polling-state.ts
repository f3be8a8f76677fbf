import {
  type CollectionSummary,
  isProjectSettled,
  type ProjectSummary,
} from '../../foundation/api/index.ts'

const THUMBNAIL_WAIT_MS = 300_000

export function collectionPollingState(
  collection: CollectionSummary | undefined,
  projects: readonly ProjectSummary[] = [],
  now = Date.now(),
): 'active' | 'idle' {
  const isMoving =
    collection?.status === 'BUILDING' ||
    Boolean(collection?.activeRunId) ||
    projects.some((project) => isUnfinished(project) || awaitsThumbnail(project, now))
  return isMoving ? 'active' : 'idle'
}

function isUnfinished({ status }: ProjectSummary): boolean {
  return !isProjectSettled(status) && status !== 'FAILED'
}

function awaitsThumbnail(project: ProjectSummary, now: number): boolean {
  const isRecent = (date: string) => now - Date.parse(date) < THUMBNAIL_WAIT_MS
  return !project.thumbnailPreview && [project.createdAt, project.modifiedAt].some(isRecent)
}
