export type ResultOrientation = 'vertical' | 'horizontal'

export type ResultKind = 'clip' | 'edited-vertical' | 'edited-horizontal'

export type ResultStatus =
  | 'new'
  | 'generating'
  | 'queued'
  | 'rendering'
  | 'downloaded'
  | 'failed'
  | 'ready'

/** In seconds. */
export type ResultRange = { start: number; end: number }

/** One row of a list of results. */
export type CollectionResult = {
  id: string
  kind: ResultKind
  /** The shape is still being read from the video. */
  isOrientationPending?: boolean
  title: string
  thumbnailUrl: string | null
  /** The clip was saved again after its thumbnail was made. */
  isEdited?: boolean
  videoUrl: string | null
  /** The part of the video that the row stands for. */
  range: ResultRange | null
  /** Where the row lies in the source video. */
  sourceRange: ResultRange | null
  durationSeconds: number | null
  /** 0 to 100: the quality of an edited video, the virality of a clip. */
  score: number | null
  /** Its place among the clips of its chat, which the assistant counts in the same way. */
  number?: number
  /** Others have been asked for in its place. */
  isEarlier?: boolean
  /** Made by the person, not by a run. */
  isCustom: boolean
  status: ResultStatus
  /** 0 to 100. */
  progress: number | null
  tag: string | null
  projectId: string | null
  orientation: ResultOrientation
  isSquare?: boolean
  hasQualityAnalysis: boolean
  agentPick?: { runId: string; rank: number }
  /** Set for a moment, which has no project of its own. */
  momentId?: string
  editorProjectId?: string
  /** A passage of what is said. */
  excerpt?: string
}

export type CollectionResults = { edited: CollectionResult[]; clips: CollectionResult[] }

export function isBusyResult({ status }: CollectionResult): boolean {
  return status === 'generating' || status === 'queued'
}

export function isReadyResult(result: CollectionResult): boolean {
  return !isBusyResult(result) && result.status !== 'failed'
}

export function isEditedResult({ kind }: CollectionResult): boolean {
  return kind !== 'clip'
}

export function isVerticalResult({ orientation }: CollectionResult): boolean {
  return orientation === 'vertical'
}

/** The project that the tools and the export work on. */
export function resultProjectId({ projectId, momentId }: CollectionResult): string | null {
  return projectId && !momentId ? projectId : null
}

export function allResultsOf({ edited, clips }: CollectionResults): CollectionResult[] {
  return [...edited, ...clips]
}

export function findResultById(results: CollectionResults, id: string | null) {
  return allResultsOf(results).find((result) => result.id === id)
}

export function findResultByProject(results: CollectionResults, projectId: string | null) {
  if (!projectId) return undefined
  const all = allResultsOf(results)
  return (
    all.find((result) => result.editorProjectId === projectId) ??
    all.find((result) => result.projectId === projectId)
  )
}

export function collectionOffersClips({ clips }: CollectionResults): boolean {
  return clips.length > 0
}

export function isAwaitingFirstResult(status: string, results: CollectionResults): boolean {
  return status === 'BUILDING' && !allResultsOf(results).some(isReadyResult)
}
