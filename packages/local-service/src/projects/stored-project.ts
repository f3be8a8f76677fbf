import type { QualityAnalysis } from '@kavrix/service-records'

import { DOCUMENT_BUCKET } from '../storage/storage.ts'
import type { DocumentFacts } from './document-facts.ts'
import type { ShownPart } from './shown-parts.ts'

export type StoredProject = {
  projectId: string
  userId: string
  title: string
  type: 'CLIP' | 'VIDEO_EDIT'
  width: number
  height: number
  durationMs: number | null
  headRevision: number
  collectionId: string | null
  originRunId: string | null
  originOutput: number | null
  score: number | null
  /** Where it stands among the clips of its chat that belong together; some of them may have been deleted. */
  place?: number
  /** It was one of them, and has been taken out. */
  isEarlier?: boolean
  status: 'PROCESSING' | 'READY' | 'FAILED'
  /** Path of the picture in storage. */
  poster: string | null
  /** Where the document keeps its headline. */
  hook?: { kind: string; layerId: string; clipId: string }
  analysis?: QualityAnalysis
  /** The shots and faces of its source, as a path in storage. */
  detections?: { mediaId: string; contentHash: string; path: string }
  /** Somebody has chosen its title. */
  isNamed?: true
  /** Its first picture lacks what its owner has changed in the letters of the clip that was there before. */
  hasPlainCover?: true
  /** The changes of its owner that were in it from the start, as those of a clip from which it was made */
  ownWork?: string
  /** What it showed of its film when the assistant had made it */
  madeParts?: ShownPart[]
  /** What it shows since its owner has cut it otherwise */
  ownParts?: ShownPart[]
  createdAt: string
  updatedAt: string
}

export type StoredRevision = {
  projectId: string
  userId: string
  revision: number
  baseRevision: number
  author: 'USER' | 'AGENT'
  kind: string | null
  /** A reserved revision becomes part of the history when it is committed. */
  isCommitted: boolean
  facts?: DocumentFacts
  createdAt: string
}

export type StoredDraft = {
  sessionId: string
  projectId: string
  userId: string
  baseRevision: number
}

export const draftPathOf = ({ userId, projectId, sessionId }: StoredDraft): string =>
  `${DOCUMENT_BUCKET}/drafts/${userId}/${projectId}/${sessionId}.json`

export const revisionIdOf = (projectId: string, revision: number): string =>
  `${projectId}/${revision}`

/**
 * Names the changes of its owner that a clip holds: its last own ones, or else those with which it was made. Nothing
 * where it has none.
 */
export const ownWorkIn = ({
  projectId,
  headRevision,
  ownWork,
}: Pick<StoredProject, 'projectId' | 'headRevision' | 'ownWork'>): string | undefined =>
  headRevision > 1 ? revisionIdOf(projectId, headRevision) : ownWork
