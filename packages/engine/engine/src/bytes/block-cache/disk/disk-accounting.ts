import { cacheFileId } from '../messages.ts'
import type { SourceUse } from '../messages.ts'

/** What the page believes to be on disk, and which files it may let go. */

type Account = { stored: number; lastUsed: number }

export type DiskAccounting = {
  readonly total: number
  add(fileId: string, bytes: number, lastUsed: number): void
  remove(fileId: string): Account | undefined
  storedOf(fileId: string): number
  noteUse(sourceId: string): void
  /** The uses since the last call. */
  takeUses(): SourceUse[]
  markBusy(fileId: string): void
  /** True when nothing is in flight for the file any more. */
  markDone(fileId: string): boolean
  isIdle(fileId: string): boolean
  /** Accounted files that nobody reads now, the least recently used first. */
  evictable(): string[]
}

export const createDiskAccounting = (now: () => number): DiskAccounting => {
  const accounts = new Map<string, Account>()
  const recentUses = new Map<string, number>()
  const recentFiles = new Set<string>()
  const busy = new Map<string, number>()
  let total = 0

  const isIdle = (fileId: string): boolean => !busy.has(fileId) && !recentFiles.has(fileId)

  const add = (fileId: string, bytes: number, lastUsed: number): void => {
    const known = accounts.get(fileId)
    total += bytes
    accounts.set(fileId, {
      stored: (known?.stored ?? 0) + bytes,
      lastUsed: Math.max(known?.lastUsed ?? 0, lastUsed),
    })
  }

  return {
    get total() {
      return total
    },
    add,
    remove(fileId) {
      const account = accounts.get(fileId)
      accounts.delete(fileId)
      total -= account?.stored ?? 0
      return account
    },
    storedOf: (fileId) => accounts.get(fileId)?.stored ?? 0,
    noteUse(sourceId) {
      const fileId = cacheFileId(sourceId)
      add(fileId, 0, now())
      recentFiles.add(fileId)
      recentUses.set(sourceId, now())
    },
    takeUses() {
      const uses = [...recentUses].map(([sourceId, lastUsed]) => ({ sourceId, lastUsed }))
      recentUses.clear()
      recentFiles.clear()
      return uses
    },
    markBusy(fileId) {
      busy.set(fileId, (busy.get(fileId) ?? 0) + 1)
    },
    markDone(fileId) {
      const left = (busy.get(fileId) ?? 1) - 1
      if (left > 0) busy.set(fileId, left)
      else busy.delete(fileId)
      return left <= 0
    },
    isIdle,
    evictable: () =>
      [...accounts]
        .filter(([fileId]) => isIdle(fileId))
        .toSorted(([, a], [, b]) => a.lastUsed - b.lastUsed)
        .map(([fileId]) => fileId),
  }
}
