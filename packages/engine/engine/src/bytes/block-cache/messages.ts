/** What the page and the block cache worker say to each other; every request gets one reply. */

export const CACHE_NAMESPACE = 'kavrix-block-cache'

export type SourceUse = { sourceId: string; lastUsed: number }

type Addressed = { id: number; namespace: string }

export type CachedSource = Addressed & { sourceId: string; size: number; blockSize: number }

export type ReadRequest = CachedSource & { type: 'read'; blockIndices: number[] }
export type WriteRequest = CachedSource & { type: 'write'; blockIndex: number; bytes: ArrayBuffer }
export type CleanupRequest = Addressed & {
  type: 'cleanup'
  uses: SourceUse[]
  deletes: string[]
  releases: string[]
}
export type ScanRequest = Addressed & { type: 'scan' }

export type BlockCacheRequest = ScanRequest | ReadRequest | WriteRequest | CleanupRequest

export type ListedSource = { fileId: string; stored: number; lastUsed: number }

export type BlockCacheReply = { id: number } & (
  | { type: 'scan'; sources: ListedSource[] }
  | { type: 'read'; blocks: { blockIndex: number; bytes?: ArrayBuffer }[] }
  /** A block that was stored before is not new. */
  | { type: 'write'; stored: boolean; isNew: boolean }
  /** Another page holds the source's lock. */
  | { type: 'held' }
  /** No space for the write. */
  | { type: 'full'; message: string }
  /** The files that could not be deleted. */
  | { type: 'cleanup'; kept: string[] }
  | { type: 'error'; name: string; message: string }
)

/** The id of an error that answers no request: a commit that failed on its own. */
export const UNASKED = -1

/** The source's id as a file name that no other id shares. */
export const cacheFileId = (sourceId: string): string =>
  sourceId.replace(/[^A-Za-z0-9.-]/gu, (character) => `_${character.codePointAt(0)!.toString(16)}_`)
