/*
 * Maps problems raised in different parts of the engine to one shape, the event draft, which the
 * error reporter posts. Each function picks the kind, code and cause, and puts what varies into
 * the message and data. The report's fingerprint is made of code, cause and source kind, so
 * changing one of these here regroups the reports, while message and data may vary freely.
 */
import type { BlockCacheError } from '../../bytes/index.ts'
import type { EngineCapabilityIssue, MediaOpenError, MissingMediaUse } from '../../opening/index.ts'
import type { PreviewIssue } from '../../preview/intent/index.ts'
import type { TraceBreach } from '../../trace/index.ts'
import type { EngineEvent } from './engine-report.ts'

export type ImportIssue = {
  code: string
  severity: string
  message: string
  path?: unknown
  details?: Readonly<Record<string, unknown>>
}

export type CacheFailure = Pick<BlockCacheError, 'code' | 'message' | 'details'>

/** Its source kind is that of its asset, unless it names one. */
export type EventDraft = Omit<EngineEvent, 'sourceKind'> & { sourceKind?: string }

const HOLD_BREACH_CODES = new Set(['transport.PLAYBACK_STALLED'])

/**
 * A code that is not listed counts as 'source' in previewIssueEvent.
 */
const PREVIEW_ERROR_CAUSES: Readonly<Record<string, string>> = {
  'media-read': 'source',
  'media-decode': 'source',
  'font-load': 'font',
  'font-unknown': 'font',
  'media-missing': 'source',
  shader: 'shader',
  'audio-playback': 'audio',
  'playback-stalled': 'stall',
  'gpu-unavailable': 'gpu',
}

/**
 * An empty string counts as absent, so that the caller's fallback applies.
 */
const textOf = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined

/**
 * Without an item id, the text of `data.source` stands in for it. The message is what the breach
 * waits for, else its cause, else the whole data as JSON, so it is not left blank when both are
 * missing.
 */
export const breachEvent = ({ code, cause, sourceKind, data }: TraceBreach): EventDraft => ({
  kind: HOLD_BREACH_CODES.has(code) ? 'hold' : 'breach',
  code,
  cause: cause ?? 'unknown',
  sourceKind: sourceKind ?? 'none',
  assetId: textOf(data.assetId),
  itemId: textOf(data.itemId) ?? textOf(data.source),
  message:
    typeof data.waiting === 'string'
      ? `waiting for ${data.waiting}`
      : (textOf(data.cause) ?? JSON.stringify(data)),
  data,
})

export const previewIssueEvent = (issue: PreviewIssue): EventDraft => {
  const { code, assetId, itemId, message, retryable } = issue
  const cause = PREVIEW_ERROR_CAUSES[code] ?? 'source'
  return { kind: 'error', code, cause, assetId, itemId, message, data: { retryable } }
}

export const previewFailureEvent = (failure: unknown): EventDraft => {
  // Anything can be thrown, so a value that is no Error is wrapped: 'lost' becomes an Error with
  // the message 'lost', whose stack starts here and not where it was thrown.
  const { name, message, stack } = failure instanceof Error ? failure : new Error(String(failure))
  const data = { name, ...(stack && { stack }) }
  return { kind: 'error', code: 'preview-create', cause: 'engine', message, data }
}

export const importIssueEvent = ({ code, message, path, details }: ImportIssue): EventDraft => {
  // Details come last, so a `path` among them replaces the issue's own.
  const data = { ...(path !== undefined && { path }), ...details }
  return { kind: 'import', code, cause: 'import', message, data }
}

/**
 * It names no asset, so the outbox gives it the source kind 'none'.
 */
export const supportEvent = ({ code, message, checking }: EngineCapabilityIssue): EventDraft => ({
  kind: 'error',
  code,
  cause: 'browser',
  message,
  data: { checking },
})

/**
 * Codes other than 'disk-full' share 'persistent-cache' and so one fingerprint. The original code
 * stays in `cacheCause`, unless the details carry a field of that name.
 */
export const cacheFailureEvent = ({ code, message, details }: CacheFailure): EventDraft => ({
  kind: 'error',
  code: code === 'disk-full' ? code : 'persistent-cache',
  cause: 'storage',
  message,
  data: { cacheCause: code, ...details },
})

/**
 * With neither a codec nor a retryable failure the data is left out altogether, and engineReportOf
 * turns that into null.
 */
export const mediaFailureEvent = (failure: MediaOpenError): EventDraft => {
  const { code, assetId, message, codec, retryable } = failure
  const data = { ...(codec && { codec }), ...(retryable && { retryable }) }
  const hasData = Object.keys(data).length > 0
  return { kind: 'media', code, cause: 'source', assetId, message, ...(hasData && { data }) }
}

/** For the uses of one asset. */
export const missingMediaEvent = (usesOfAsset: readonly MissingMediaUse[]): EventDraft => {
  // The list must not be empty: its first use gives the event its asset, item and reason. Uses of
  // the asset by other items appear in the message and data only.
  const { assetId, itemId, reason } = usesOfAsset[0]!
  const uses = usesOfAsset.map((each) => ({ itemId: each.itemId, use: each.use }))
  const users = uses.map((each) => `${each.itemId} ${each.use}`).join(', ')
  const message = `${assetId} (${reason}) used by ${users}`
  const data = { uses, reason }
  return { kind: 'media', code: 'missing-media', cause: 'source', assetId, itemId, message, data }
}
