import type { CollectionSummary } from '../../foundation/api/index.ts'

/** A collection as lists know it; people call it a project. */
export type Collection = Omit<CollectionSummary, 'status'> & {
  /** Some services also tell what has not been looked at yet and what is only a draft. */
  status: CollectionSummary['status'] | 'NEW' | 'DRAFT'
}

export type SidebarItem = {
  id: string
  name: string
  isGenerating: boolean
  isFailed: boolean
  createdAt: string
  modifiedAt: string
  thumbnailUrl: string | null
  /** Null until it is known which collections hold clips. */
  content: { clips: number; hasEditedVideo: boolean } | null
}

export function isGenerating({ status, activeRunId }: Collection): boolean {
  return status === 'BUILDING' || activeRunId !== null
}

export function toSidebarCollection(
  collection: Collection,
  clipCollectionIds: ReadonlySet<string> | null,
): SidebarItem {
  const { id, name, createdAt, modifiedAt, thumbnails, nestedProjectsCount } = collection
  const holdsClips = clipCollectionIds?.has(id) === true
  return {
    id,
    name,
    createdAt,
    modifiedAt,
    isGenerating: isGenerating(collection),
    isFailed: collection.status === 'FAILED' && collection.activeRunId === null,
    thumbnailUrl: thumbnails[0] ?? collection.fallbackThumbnailUrl,
    content: clipCollectionIds && {
      clips: holdsClips ? nestedProjectsCount : 0,
      hasEditedVideo: !holdsClips && nestedProjectsCount > 0,
    },
  }
}

/** Tells whether a text contains what is searched for, in any letter case. Every text contains nothing. */
export function searchMatcher(search: string): (text: string) => boolean {
  const term = search.trim().toLowerCase()
  return (text) => text.toLowerCase().includes(term)
}
