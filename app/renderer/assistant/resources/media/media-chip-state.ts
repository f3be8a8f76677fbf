import {
  classifyUploadErrorCode,
  type UploadFailureKind,
  type UploadItem,
} from '../../../features/uploads/index.ts'
import { IMPORT_FAILURE_MESSAGES } from '../../../features/video-import/server-import/index.ts'
import type { MediaRecord } from '../../../foundation/api/index.ts'
import type { ImportProgress } from '../../../foundation/live-events/index.ts'

type ImportFailure = keyof typeof IMPORT_FAILURE_MESSAGES

export type MediaChipState =
  | { kind: 'starting'; percent: number }
  | {
      kind: 'uploading'
      percent: number
      sentBytes: number
      totalBytes: number
      bytesPerSecond: number
      isReconnecting: boolean
    }
  | { kind: 'done'; sizeBytes: number | null; durationMs: number | null }
  | { kind: 'failed'; failure: UploadFailureKind }
  | { kind: 'importing'; percent: number }
  | { kind: 'import-failed'; failure: ImportFailure }
  | { kind: 'not-imported' }

const clampedPercent = (percent: number): number => Math.min(100, Math.max(0, Math.floor(percent)))

const isImportFailure = (code: string): code is ImportFailure =>
  Object.hasOwn(IMPORT_FAILURE_MESSAGES, code)

export function uploadItemProgress({ state, file }: UploadItem): MediaChipState {
  switch (state.status) {
    case 'hashing':
      return { kind: 'starting', percent: clampedPercent(state.progress * 100) }
    case 'registering':
      return { kind: 'starting', percent: 100 }
    case 'uploading': {
      const { progress, sentBytes, bytesPerSecond, isReconnecting } = state
      return {
        kind: 'uploading',
        percent: clampedPercent(progress * 100),
        totalBytes: file.size,
        sentBytes,
        bytesPerSecond,
        isReconnecting,
      }
    }
    case 'failed':
      return { kind: 'failed', failure: classifyUploadErrorCode(state.code) }
    default:
      return { kind: 'done', sizeBytes: file.size, durationMs: null }
  }
}

type ComposerAttachmentStatus = {
  status: 'processing' | 'downloading' | 'completed' | 'error'
  /** In percent. The last five belong to the service. */
  progress: number
  size: number
}

const SENT_PERCENT = 95

export function uploadItemChipState({ state, file }: UploadItem): ComposerAttachmentStatus {
  const { size } = file
  switch (state.status) {
    case 'uploading':
      return { status: 'downloading', progress: state.progress * SENT_PERCENT, size }
    case 'completing':
      return { status: 'downloading', progress: SENT_PERCENT, size }
    case 'ready':
      return { status: 'completed', progress: SENT_PERCENT, size }
    case 'failed':
      return { status: 'error', progress: 0, size }
    default:
      return { status: 'processing', progress: 0, size }
  }
}

function isImportUnfinished(record?: MediaRecord, progress?: ImportProgress): boolean {
  const isKnown = Boolean(progress ?? record?.import) || record?.kind === 'SOCIAL_VIDEO'
  return isKnown && record?.status !== 'READY'
}

export function isImportPending(record?: MediaRecord, progress?: ImportProgress): boolean {
  return isImportUnfinished(record, progress) && (progress ?? record?.import)?.status !== 'FAILED'
}

export function resourceChipState(record?: MediaRecord, progress?: ImportProgress): MediaChipState {
  const failed = [progress, record?.import].find((known) => known?.status === 'FAILED')
  if (failed) {
    const code = failed.code ?? ''
    return { kind: 'import-failed', failure: isImportFailure(code) ? code : 'GENERIC' }
  }
  if (isImportUnfinished(record, progress)) {
    return {
      kind: 'importing',
      percent: clampedPercent((progress ?? record?.import)?.percent ?? 0),
    }
  }
  if (record?.transcoding?.status === 'FAILED') {
    return {
      kind: 'failed',
      failure: classifyUploadErrorCode(record.transcoding.reason ?? 'transcoding_failed'),
    }
  }
  if (record?.status === 'PENDING_UPLOAD') return { kind: 'not-imported' }
  return {
    kind: 'done',
    // The service may not know the size of an imported video.
    sizeBytes: record?.sizeBytes || null,
    durationMs: record?.durationMs ?? null,
  }
}
