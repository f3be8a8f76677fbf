import {
  isProjectInProgress,
  isProjectSettled,
  type ProjectSummary,
} from '../../foundation/api/index.ts'
import { compareClipResults } from './clip-order.ts'
import type {
  CollectionResult,
  CollectionResults,
  ResultOrientation,
  ResultStatus,
} from './collection-result.ts'
import { storedDurationSecondsOf } from './stored-duration.ts'

type OriginKind = 'clips' | 'chapters' | 'teaser' | 'video'

const PROJECT_ORIGIN_KINDS: Partial<Record<string, OriginKind>> = {
  CLIPS: 'clips',
  CHAPTERS: 'chapters',
  TEASER: 'teaser',
  TRAILERS: 'teaser',
}

export function projectOriginKind({ originType }: ProjectSummary): OriginKind {
  return PROJECT_ORIGIN_KINDS[originType] ?? 'video'
}

export function buildCollectionResults(
  projects: readonly ProjectSummary[],
  orientationFallback?: (project: ProjectSummary) => ResultOrientation | null,
): CollectionResults {
  const listed = projects.filter(
    ({ status }) => isProjectSettled(status) || isProjectInProgress(status) || status === 'FAILED',
  )
  const { video = [], clips = [] } = Object.groupBy(listed, projectOriginKind)
  return {
    edited: video.map((project) =>
      editedResultOf(
        project,
        canvasOrientationOf(project) ?? orientationFallback?.(project) ?? null,
      ),
    ),
    clips: clips.map(clipResultOf).toSorted(compareClipResults),
  }
}

function editedResultOf(
  project: ProjectSummary,
  orientation: ResultOrientation | null,
): CollectionResult {
  const fields = projectFieldsOf(project)
  return {
    ...fields,
    kind: orientation === 'vertical' ? 'edited-vertical' : 'edited-horizontal',
    orientation: orientation ?? 'horizontal',
    isOrientationPending: !orientation && fields.videoUrl !== null,
    isCustom: false,
  }
}

function clipResultOf(project: ProjectSummary): CollectionResult {
  const { originRunId: runId, originOutput: rank } = project
  return {
    ...projectFieldsOf(project),
    kind: 'clip',
    orientation: canvasOrientationOf(project) ?? 'vertical',
    isCustom: !runId,
    ...(project.headRevision > 1 && { isEdited: true }),
    ...(project.isEarlier && { isEarlier: true }),
    ...(project.number && { number: project.number }),
    ...(runId && typeof rank === 'number' && rank !== 0 && { agentPick: { runId, rank } }),
  }
}

function projectFieldsOf(project: ProjectSummary) {
  return {
    id: project.id,
    projectId: project.id,
    title: project.name,
    thumbnailUrl: project.thumbnailPreview,
    videoUrl: projectVideoUrl(project),
    range: null,
    sourceRange: null,
    durationSeconds: resultDurationSeconds(project),
    score: scaleScore(project.score),
    status: resultStatusOf(project),
    progress: null,
    tag: null,
    ...(isSquareCanvas(project) && { isSquare: true }),
    hasQualityAnalysis: project.analysis !== undefined,
  }
}

export function projectVideoUrl(project: ProjectSummary): string | null {
  return project.exportedVideoUrl ?? project.mainMediaUrl
}

/** A square counts as horizontal. */
export function orientationFromSize(
  width: number | null | undefined,
  height: number | null | undefined,
): ResultOrientation | null {
  if (!width || !height) return null
  return height > width ? 'vertical' : 'horizontal'
}

function canvasOrientationOf({ canvas }: ProjectSummary): ResultOrientation | null {
  return orientationFromSize(canvas?.width, canvas?.height)
}

const isSquareCanvas = ({ canvas }: ProjectSummary): boolean =>
  Boolean(canvas?.width) && canvas?.width === canvas?.height

function resultStatusOf({ status }: ProjectSummary): ResultStatus {
  if (status === 'FAILED') return 'failed'
  return isProjectInProgress(status) ? 'generating' : 'ready'
}

/** The service scores out of 10 or out of 100. */
export function scaleScore(score: number | null | undefined): number | null {
  if (typeof score !== 'number' || Number.isNaN(score)) return null
  return Math.round(score <= 10 ? score * 10 : score)
}

function resultDurationSeconds({ estimatedTime, data }: ProjectSummary): number | null {
  if (estimatedTime && estimatedTime > 0) return estimatedTime / 1000
  return data && storedDurationSecondsOf(data)
}
