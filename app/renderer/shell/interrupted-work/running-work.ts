import { useEffect } from 'react'

import { dismissToast } from '../../design-system/index.ts'

const WORK_KINDS = ['upload', 'export', 'download', 'post'] as const

export type WorkKind = (typeof WORK_KINDS)[number]

const KEY_PREFIX = 'kavrix:running-work:'

/** The notes of this page, whose work is still going on. */
const ownKeys = new Set<string>()

/** Of the toast that tells of such work when a crash has ended it. */
export const interruptionToastIdOf = (kind: string, subjectId: string): string =>
  `interrupted-work:${kind}:${subjectId}`

/**
 * Keeps a note on disk while there is a subject: the conversation of an upload, the project of an
 * export or download, the name of a post. Only a crash leaves it behind.
 */
export function useRunningWorkNote(kind: WorkKind, subjectId: string | undefined): void {
  useEffect(() => {
    if (subjectId === undefined) return
    dismissToast(interruptionToastIdOf(kind, subjectId))
    const key = `${KEY_PREFIX}${kind}:${crypto.randomUUID()}`
    try {
      localStorage.setItem(key, subjectId)
    } catch {
      return
    }
    ownKeys.add(key)
    const remove = () => localStorage.removeItem(key)
    window.addEventListener('pagehide', remove)
    return () => {
      window.removeEventListener('pagehide', remove)
      remove()
      ownKeys.delete(key)
    }
  }, [kind, subjectId])
}

/** The subjects of the work that a crash has ended. Each is handed out once. */
export function takeInterruptedWork(): Map<WorkKind, string> {
  const interrupted = new Map<WorkKind, string>()
  for (const [key, subjectId] of Object.entries<string>(localStorage)) {
    const kind = WORK_KINDS.find((known) => key.startsWith(KEY_PREFIX + known))
    if (!kind || ownKeys.has(key)) continue
    localStorage.removeItem(key)
    interrupted.set(kind, subjectId)
  }
  return interrupted
}
