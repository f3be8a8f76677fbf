/*
 * Holds the list of uploads and tells subscribers about each change to it. An entry is a mutable
 * object that carries the working data of an upload, while its item is replaced on every update
 * and is what the screen sees. The abort signal and the failed status together decide whether an
 * entry is live, and update and fail ignore entries that are not. The error helpers reduce what
 * was thrown to a code, which decides whether to register anew or to give up on the file.
 */
import {
  ApiError,
  MediaError,
  type MediaRecord,
  ResumableUploadError,
  type UploadRegistration,
  type UploadTarget,
} from '../../../foundation/api/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'
import { classifyUploadErrorCode, type UploadItem } from './upload-item.ts'

export type UploadPlan =
  | { kind: 'already-uploaded'; media: MediaRecord }
  | { kind: 'start'; mediaId: string; upload: UploadTarget }
  | { kind: 'resume'; mediaId: string; sessionUri: string; offset: number }

export type UploadEntry = {
  item: UploadItem
  handle: FileSystemFileHandle | null
  probe: UploadRegistration['probe']
  plan: UploadPlan | null
  controller: AbortController
}

export type UploadEntries = ReturnType<typeof createUploadEntries>

/**
 * Errors of other classes, such as the one an abort throws, become 'unknown', which counts neither
 * as a dead session nor as a refusal.
 */
export function failureCodeOf(error: unknown): string {
  const hasCode =
    error instanceof ApiError ||
    error instanceof MediaError ||
    error instanceof ResumableUploadError
  return hasCode ? error.code : 'unknown'
}

/** After these a session leads nowhere, and the next attempt has to register anew. */
const DEAD_SESSION_CODES = [
  'session_expired',
  'MediaNotFoundException',
  'MediaUploadMismatchException',
]

export const isDeadSession = (error: unknown): boolean =>
  DEAD_SESSION_CODES.includes(failureCodeOf(error))

/** The service will not take this file, however often it is asked. */
export function isRefusalOfFile(code: string): boolean {
  return ['unsupported-type', 'too-large'].includes(classifyUploadErrorCode(code))
}

const isLive = ({ item, controller }: UploadEntry): boolean =>
  !controller.signal.aborted && item.state.status !== 'failed'

/** The queue's list. A step that ends after its entry was cancelled or failed changes nothing. */
export function createUploadEntries() {
  const listeners = new Set<() => void>()
  let entries: UploadEntry[] = []
  let items: readonly UploadItem[] = []

  // The array is rebuilt only here, so getItems answers the same reference between changes.
  // useSyncExternalStore needs that, or it would render again and again.
  function publish(): void {
    items = entries.map(({ item }) => item)
    for (const listener of listeners) listener()
  }

  function update(entry: UploadEntry, fields: Partial<UploadItem>): void {
    if (!isLive(entry)) return
    entry.item = { ...entry.item, ...fields }
    publish()
  }

  return {
    isLive,
    update,
    getItems: () => items,
    find: (id: string) => entries.find(({ item }) => item.id === id),
    subscribe(listener: () => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    add(added: UploadEntry[]): void {
      entries = [...entries, ...added]
      publish()
    },
    remove(entry: UploadEntry): void {
      // Aborting makes the entry dead at once, so steps still running can no longer update it.
      entry.controller.abort()
      entries = entries.filter((other) => other !== entry)
      publish()
    },
    // An aborted signal cannot be reset, and update ignores a failed entry. That is why the
    // controller is replaced and the item is set directly.
    revive(entry: UploadEntry): void {
      entry.controller = new AbortController()
      entry.item = { ...entry.item, state: { status: 'registering' } }
      publish()
    },
    fail(entry: UploadEntry, error: unknown): void {
      if (!isLive(entry)) return
      const code = failureCodeOf(error)
      // A refused file is shown as failed like the others, but it is not sent to error reporting.
      if (!isRefusalOfFile(code)) {
        reportError({ error, level: 'warning', tags: { uploads: 'media-upload', code } })
      }
      // This has to be the last step: with the failed status the entry stops being live, so the
      // first failure is the one that stays.
      update(entry, { state: { status: 'failed', code, stage: 'upload' } })
    },
    abortAll(): void {
      for (const { controller } of entries) controller.abort()
    },
  }
}
