import { useEffect } from 'react'

import { dismissToast } from '../../design-system/index.ts'
import { storedText } from '../../foundation/stored-values/index.ts'

const WORK_KINDS = ['upload', 'export', 'download', 'post'] as const

export type WorkKind = (typeof WORK_KINDS)[number]

const KEY_PREFIX = 'kavrix:running-work:'

/** The notes of this page, whose work is still going on. */
const ownKeys = new Set<string>()

/** Of the toast that tells of such work when a crash has ended it. */
export const interruptionToastIdOf = (kind: string, subjectId: string): string =>
  `interrupted-work:${kind}:${subjectId}`

/** The subject is the conversation of an upload, the project of an export, the name of a post. */
export type WorkNote = { kind: WorkKind; subjectId: string; name?: string }

/** Keeps a note on disk until the given function is called. Only a crash leaves it behind. */
export function noteRunningWork({ kind, subjectId, name }: WorkNote): () => void {
  dismissToast(interruptionToastIdOf(kind, subjectId))
  const key = `${KEY_PREFIX}${kind}:${crypto.randomUUID()}`
  const note = storedText(key)
  note.write(String(new URLSearchParams({ subjectId, ...(name && { name }) })))
  ownKeys.add(key)
  window.addEventListener('pagehide', note.clear)
  return () => {
    window.removeEventListener('pagehide', note.clear)
    note.clear()
    ownKeys.delete(key)
  }
}

/** Keeps a note while there is a subject. */
export function useRunningWorkNote(kind: WorkKind, subjectId: string | undefined): void {
  useEffect(
    () => (subjectId === undefined ? undefined : noteRunningWork({ kind, subjectId })),
    [kind, subjectId],
  )
}

/** All the work that a crash has ended. Each note is handed out once. */
export function takeInterruptedWork(): WorkNote[] {
  return Object.entries<string>(localStorage).flatMap(([key, stored]) => {
    const kind = WORK_KINDS.find((known) => key.startsWith(KEY_PREFIX + known))
    if (!kind || ownKeys.has(key)) return []
    localStorage.removeItem(key)
    const { subjectId, name } = Object.fromEntries(new URLSearchParams(stored))
    return subjectId ? { kind, subjectId, name } : []
  })
}
