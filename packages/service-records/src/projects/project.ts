import { z } from 'zod/mini'

import { orMissing } from '../lenient.ts'
import { uploadTargetSchema } from '../media/media.ts'
import { type QualityAnalysis, qualityAnalysisSchema } from './quality-analysis.ts'

const signedDocumentSchema = z.object({ url: z.string(), expiresAt: z.nullish(z.string()) })

export const projectSchema = z.object({
  projectId: z.string(),
  title: z.string(),
  /** "CLIP" for a clip of a collection. */
  type: z.string(),
  width: z.number(),
  height: z.number(),
  headRevision: z.int(),
  document: signedDocumentSchema,
  collectionId: z.nullish(z.string()),
  originRunId: z.nullable(z.string()),
  originOutput: z.optional(z.unknown()),
  score: z.nullish(z.number()),
  /** Others have been asked for in its place. */
  isEarlier: z.optional(z.boolean()),
  number: z.optional(z.number()),
  status: z.optional(z.string()),
  posterUrl: z.nullable(z.string()),
  durationMs: z.nullable(z.number()),
  drafts: z.nullish(z.array(z.object({ sessionId: z.string(), baseRevision: z.int() }))),
  hook: z.nullish(z.object({ kind: z.string(), layerId: z.string(), clipId: z.string() })),
  analysis: orMissing(qualityAnalysisSchema),
  createdAt: z.string(),
  updatedAt: z.string(),
})
export type Project = z.infer<typeof projectSchema>

/** The answer of GET "projects". */
export const projectsPageSchema = z.object({
  projects: z.array(projectSchema),
  nextCursor: z.nullish(z.string()),
})
export type ProjectsPage = z.infer<typeof projectsPageSchema>

export const projectRevisionSchema = z.object({
  revision: z.int(),
  /** "AGENT" for a revision written by the assistant. */
  author: z.string(),
  createdAt: z.nullish(z.string()),
  document: signedDocumentSchema,
})
export type ProjectRevision = z.infer<typeof projectRevisionSchema>

export const projectRevisionsSchema = z.object({ revisions: z.array(projectRevisionSchema) })

export const newRevisionSchema = z.object({ revision: z.int(), upload: uploadTargetSchema })
export type NewRevision = z.infer<typeof newRevisionSchema>

/** The answer of POST "projects/{projectId}/drafts". */
export const draftAnswerSchema = z.object({
  sessionId: z.string(),
  baseRevision: z.int(),
  upload: uploadTargetSchema,
})

export type DraftAnswer = z.infer<typeof draftAnswerSchema>

/** An open draft, with both clocks at its opening: its target expires by the service's. */
export type DraftSession = DraftAnswer & {
  servedAt: string | null
  receivedAt: number
}

export const projectDraftSchema = z.object({
  updatedAt: z.string(),
  document: signedDocumentSchema,
})
export type ProjectDraft = z.infer<typeof projectDraftSchema>

/** The answer of GET "projects/{projectId}/detections". */
export const signedDetectionsSchema = z.object({
  detections: z.array(z.object({ mediaId: z.string(), contentHash: z.string(), url: z.string() })),
})
export type SignedDetections = z.infer<typeof signedDetectionsSchema>['detections'][number]
export type DetectionSet = { mediaId: string; contentHash: string; detections: unknown }

export type ProjectStatus =
  | 'NEW'
  | 'BUILDING'
  | 'SMART_EDITING'
  | 'MOUNTING'
  | 'RENDERING'
  | 'COMPLETE'
  | 'FAILED'

export type ProjectSummary = {
  id: string
  name: string
  canvas: { width: number; height: number } | null
  data: Record<string, unknown> | null
  userId: ''
  product: 'ASSISTANT'
  originType: 'CLIPS' | 'FULL'
  originRunId: string | null
  originOutput: unknown
  score: number | null
  isEarlier?: boolean
  /** Its place among the clips of its chat that belong together, counted from 1 */
  number?: number
  analysis?: QualityAnalysis
  createdAt: string
  updatedAt: string
  modifiedAt: string
  folderId: string | null
  status?: ProjectStatus
  thumbnailPreview: string | null
  estimatedTime: number | null
  mainMediaUrl: null
  exportedVideoUrl: null
  headRevision: number
}

const SUMMARY_STATUSES = new Map<string, ProjectStatus>([
  ['PROCESSING', 'BUILDING'],
  ['READY', 'COMPLETE'],
  ['FAILED', 'FAILED'],
])
const STATUSES_IN_PROGRESS = ['BUILDING', 'SMART_EDITING', 'MOUNTING', 'RENDERING']
const SETTLED_STATUSES = ['NEW', 'COMPLETE']

export function projectSummaryOf(project: Project, document?: unknown): ProjectSummary {
  const { width, height } = project
  return {
    id: project.projectId,
    name: project.title,
    canvas: width > 0 && height > 0 ? { width, height } : null,
    data: isRecord(document) ? document : null,
    userId: '',
    product: 'ASSISTANT',
    originType: project.type === 'CLIP' ? 'CLIPS' : 'FULL',
    originRunId: project.originRunId,
    originOutput: project.originOutput ?? null,
    score: project.score ?? null,
    ...(project.isEarlier && { isEarlier: true }),
    ...(project.number && { number: project.number }),
    ...(project.analysis && { analysis: project.analysis }),
    createdAt: project.createdAt,
    updatedAt: project.updatedAt,
    modifiedAt: project.updatedAt,
    folderId: project.collectionId ?? null,
    status: SUMMARY_STATUSES.get(project.status ?? 'READY'),
    thumbnailPreview: project.posterUrl,
    estimatedTime: project.durationMs,
    mainMediaUrl: null,
    exportedVideoUrl: null,
    headRevision: project.headRevision,
  }
}

export function isProjectInProgress(status: string | undefined): boolean {
  return status !== undefined && STATUSES_IN_PROGRESS.includes(status)
}

export function isProjectSettled(status: string | undefined): boolean {
  return status !== undefined && SETTLED_STATUSES.includes(status)
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
