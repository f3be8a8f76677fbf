import { z } from 'zod/mini'

export const collectionSchema = z.object({
  collectionId: z.string(),
  title: z.string(),
  folderId: z.nullable(z.string()),
  projectCount: z.int(),
  status: z.enum(['PROCESSING', 'PARTIAL', 'COMPLETE', 'FAILED', 'CANCELLED']),
  createdAt: z.string(),
  updatedAt: z.string(),
  posterUrl: z.nullable(z.string()),
  deliveredOutputs: z.int(),
  expectedOutputs: z.int(),
  activeRunId: z.nullable(z.string()),
  originConversationId: z.nullable(z.string()),
  originRunId: z.nullable(z.string()),
})
export type CollectionAnswer = z.infer<typeof collectionSchema>

/** The answer of GET "collections". */
export const collectionsPageSchema = z.object({
  collections: z.array(collectionSchema),
  nextCursor: z.nullable(z.string()),
})
export type CollectionsPage = z.infer<typeof collectionsPageSchema>

export const folderSchema = z.object({
  folderId: z.string(),
  name: z.string(),
  collectionCount: z.int(),
  createdAt: z.string(),
  updatedAt: z.string(),
})
export type FolderAnswer = z.infer<typeof folderSchema>

/** The answer of GET "folders". */
export const foldersSchema = z.object({ folders: z.array(folderSchema) })

export type CollectionSummary = {
  id: string
  name: string
  parentId: null
  libraryFolderId: string | null
  nestedFoldersCount: 0
  nestedProjectsCount: number
  type: 'COLLECTION'
  product: 'ASSISTANT'
  status: 'BUILDING' | 'COMPLETED' | 'FAILED'
  createdAt: string
  estimatedProcessingTime: null
  modifiedAt: string
  deletedAt: null
  fallbackThumbnailUrl: string | null
  thumbnails: string[]
  operationTypeCounts: { FULL: number }
  requestedOperationTypeCounts: { FULL: number }
  source: null
  activeRunId: string | null
  conversationId: string | null
  originRunId: string | null
}

export type LibraryFolder = {
  id: string
  name: string
  collectionIds: string[]
  createdAt: string
  modifiedAt: string
}

const SUMMARY_STATUSES = {
  PROCESSING: 'BUILDING',
  PARTIAL: 'COMPLETED',
  COMPLETE: 'COMPLETED',
  FAILED: 'FAILED',
  CANCELLED: 'FAILED',
} as const

export function collectionSummaryOf(collection: CollectionAnswer): CollectionSummary {
  return {
    id: collection.collectionId,
    name: collection.title,
    parentId: null,
    libraryFolderId: collection.folderId,
    nestedFoldersCount: 0,
    nestedProjectsCount: collection.projectCount,
    type: 'COLLECTION',
    product: 'ASSISTANT',
    status: SUMMARY_STATUSES[collection.status],
    createdAt: collection.createdAt,
    estimatedProcessingTime: null,
    modifiedAt: collection.updatedAt,
    deletedAt: null,
    fallbackThumbnailUrl: collection.posterUrl,
    thumbnails: collection.posterUrl ? [collection.posterUrl] : [],
    operationTypeCounts: { FULL: collection.deliveredOutputs },
    requestedOperationTypeCounts: { FULL: collection.expectedOutputs },
    source: null,
    activeRunId: collection.activeRunId,
    conversationId: collection.originConversationId,
    originRunId: collection.originRunId,
  }
}

export function libraryFolderOf(folder: FolderAnswer, collectionIds: string[]): LibraryFolder {
  return {
    id: folder.folderId,
    name: folder.name,
    collectionIds,
    createdAt: folder.createdAt,
    modifiedAt: folder.updatedAt,
  }
}
