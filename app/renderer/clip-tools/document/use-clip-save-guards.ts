/*
 * Ties pending clip saves to the life of the page and of the screens that show a project. While
 * saves are pending, the unload guard is on. Screens of one project share a count, so only the
 * last to go triggers the closing save.
 */
import { useEffect, useSyncExternalStore } from 'react'

import {
  hasPendingClipSaves,
  hurryClipSaves,
  subscribeClipSavesPending,
} from '../../features/clip-documents/index.ts'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'

const mountCounts = new Map<string, number>()

/** Saves at once when the page hides, the project's last screen goes or the connection is back. */
export function useClipSaveGuards(projectId: string, writeLocalCopy: () => Promise<void>): void {
  useBeforeUnloadGuard(useSyncExternalStore(subscribeClipSavesPending, hasPendingClipSaves))

  useEffect(() => {
    const saveNow = () => {
      // The local copy comes first, because a hidden page may be gone before a save to the service
      // ends.
      void writeLocalCopy()
      hurryClipSaves()
    }
    const saveIfHidden = () => document.visibilityState === 'hidden' && saveNow()
    const listening = new AbortController()
    window.addEventListener('pagehide', saveNow, { signal: listening.signal })
    window.addEventListener('online', () => hurryClipSaves(), { signal: listening.signal })
    document.addEventListener('visibilitychange', saveIfHidden, { signal: listening.signal })
    mountCounts.set(projectId, (mountCounts.get(projectId) ?? 0) + 1)

    return () => {
      listening.abort()
      // With two screens open, the first to close leaves 1 and returns early, and the second
      // reaches 0 and saves.
      const left = mountCounts.get(projectId)! - 1
      if (left > 0) return void mountCounts.set(projectId, left)
      mountCounts.delete(projectId)
      void writeLocalCopy()
      hurryClipSaves(projectId)
    }
  }, [projectId, writeLocalCopy])
}
