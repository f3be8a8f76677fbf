/*
 * Turns console errors that start with a known marker, and thrown values that carry clone
 * diagnostics, into Sentry events with searchable tags. A tagging function returns the very event
 * it was given when the details do not fit, and otherwise a new event built by spreading the old
 * one, so its input is not changed. Marked details arrive as the second console argument, are
 * checked, and move into a context while the arguments shrink to the marker alone. Marked events
 * also get a fixed fingerprint, so they are grouped by cause and not by their text.
 */
import type { ErrorEvent } from '@sentry/browser'

import { isRecord } from './is-record.ts'
import { urlForReport } from './media-diagnostics.ts'

/**
 * Applies to the clone tags only. Whatever is cut from a tag can still be read in full in the
 * event's context.
 */
const MAX_TAG_CHARS = 200
const MEDIA_FETCH_MARKER = '[MediaFetchFailure]'
const FRAMING_MARKER = '[FramingRenderError]'

/**
 * Typed as `unknown` so that `includes` accepts an unchecked `details.reason`. A reason outside
 * this list leaves the event untagged.
 */
const FRAMING_FAILURE_REASONS: readonly unknown[] = [
  'framing-preparation-failed',
  'source-media-missing',
  'source-media-failed',
  'ready-source-incomplete',
  'layout-template-unavailable',
  'layout-has-no-visible-shots',
  'source-geometry-unusable',
  'source-size-contract-violated',
  'result-geometry-unusable',
  'invalid-persisted-layout',
  'invalid-crop-geometry',
  'source-video-error',
  'source-frame-unavailable',
  'source-frame-paint-failed',
  'source-play-failed',
  'invalid-seek-time',
]

type Details = Record<string, unknown>

/**
 * Anything but an array reads as no arguments, so the marker check then simply finds nothing.
 */
export function consoleArgumentsOf(event: ErrorEvent): readonly unknown[] {
  const list = event.extra?.arguments
  return Array.isArray(list) ? list : []
}

/** Gives the event and its log entry the same text. */
export function withMessage(event: ErrorEvent, message: string): ErrorEvent {
  // An event without a log entry does not gain one: the value stays undefined and the spread below
  // adds nothing.
  const logentry = event.logentry && { ...event.logentry, message }
  return { ...event, message, ...(logentry && { logentry }) }
}

export function tagMediaFetchFailure(event: ErrorEvent): ErrorEvent {
  const details = markedDetails(event, MEDIA_FETCH_MARKER)
  // Also covers an event without the marker, for which `details` is undefined. The classification
  // is required because it forms the fingerprint.
  if (typeof details?.classification !== 'string') return event
  // Either part may be absent. An empty record lets the reads below end in 'unknown' instead of
  // throwing, and the CDN tags take the probe's value when the request has none.
  const request = isRecord(details.request) ? details.request : {}
  const probe = isRecord(details.probe) ? details.probe : {}
  // `identity` takes the place of the raw `url` in the context, so it has to come after the spread
  // of `details`. Cutting the arguments down to the marker keeps the raw details from staying in
  // `extra` as well.
  const { sourceType, identity } = urlForReport(details.url)
  return {
    ...withMessage(event, `${MEDIA_FETCH_MARKER} ${details.summary ?? details.classification}`),
    fingerprint: [MEDIA_FETCH_MARKER, details.classification],
    tags: {
      ...event.tags,
      media_diagnostics: 'true',
      media_diagnostic_kind: 'fetch',
      media_source_type: sourceType,
      media_fetch_classification: details.classification,
      media_fetch_phase: tagOf(details.phase),
      media_fetch_probe: tagOf(details.probeOutcome),
      media_fetch_caller: tagOf(request.caller),
      media_fetch_body: tagOf(request.bodyOutcome),
      media_fetch_body_reader: tagOf(request.bodyReader),
      media_fetch_body_used: tagOf(request.bodyUsedBeforeRead),
      media_fetch_body_locked: tagOf(request.bodyLockedBeforeRead),
      media_fetch_aborted:
        request.signalAbortedAtFailure === undefined
          ? 'unknown'
          : String(request.signalAbortedAtFailure),
      media_path: tagOf(details.path),
      media_cdn_cache: tagOf(request.cdnCache ?? probe.cdnCache),
      media_cdn_pop: tagOf(request.cdnPop ?? probe.cdnPop),
    },
    contexts: { ...event.contexts, media_diagnostics: { ...details, url: identity } },
    extra: { ...event.extra, arguments: [MEDIA_FETCH_MARKER] },
  }
}

export function tagFramingRenderError(event: ErrorEvent): ErrorEvent {
  const details = markedDetails(event, FRAMING_MARKER)
  if (!details || !FRAMING_FAILURE_REASONS.includes(details.reason)) return event
  const reason = String(details.reason)
  // Only a video error contributes its code, so a stray number on another reason does not split
  // that group. Code 4 gives the message `[FramingRenderError] source-video-error (code 4)` and a
  // fingerprint ending in `code-4`. The code becomes a string first, so 0 passes the truth checks
  // below too.
  const hasCode = reason === 'source-video-error' && typeof details.errorCode === 'number'
  const code = hasCode ? String(details.errorCode) : undefined
  const message = `${FRAMING_MARKER} ${reason}${code ? ` (code ${code})` : ''}`
  return {
    ...withMessage(event, message),
    fingerprint: [FRAMING_MARKER, reason, ...(code ? [`code-${code}`] : [])],
    tags: {
      ...event.tags,
      framing_render_error: 'true',
      framing_failure: reason,
      framing_project_id: typeof details.projectId === 'string' ? details.projectId : 'unknown',
      ...(code && { framing_media_error_code: code }),
    },
    contexts: { ...event.contexts, framing_render_error: details },
    extra: { ...event.extra, arguments: [FRAMING_MARKER] },
  }
}

export function tagStructuredCloneFailure(event: ErrorEvent, thrown: unknown): ErrorEvent {
  // Looking into an arbitrary thrown value can itself throw, for instance in a getter. The event
  // is then returned untagged.
  try {
    const diagnostics = cloneDiagnosticsIn(thrown)
    if (!diagnostics) return event
    // Tags hold one value each, so the first failure of the first clip stands for all of them; the
    // context keeps the whole list. Both lists may be empty, which makes the tags 'unknown'.
    const clip = diagnostics.affectedClips[0]
    const failure = clip?.failures[0]
    return {
      ...event,
      tags: {
        ...event.tags,
        structured_clone_diagnostics: 'true',
        structured_clone_operation: shortTagOf(diagnostics.operation),
        structured_clone_clip_type: shortTagOf(clip?.clipType),
        structured_clone_failure_kind: shortTagOf(failure?.kind),
        structured_clone_failure_path: shortTagOf(failure?.path),
      },
      contexts: { ...event.contexts, structured_clone_diagnostics: diagnostics },
    }
  } catch {
    return event
  }
}

type CloneDiagnostics = {
  operation: string
  inspectedClipCount: number
  affectedClipCount: number
  affectedClips: { clipType: string; failures: { path: string; kind: string }[] }[]
}

/**
 * Searches nested arrays depth first and stops at the first value whose diagnostics have the right
 * shape.
 */
function cloneDiagnosticsIn(thrown: unknown): CloneDiagnostics | undefined {
  if (Array.isArray(thrown)) {
    for (const element of thrown) {
      const found = cloneDiagnosticsIn(element)
      if (found) return found
    }
    return undefined
  }
  const candidate = isRecord(thrown) ? thrown.kavrixStructuredCloneDiagnostics : undefined
  return isCloneDiagnostics(candidate) ? candidate : undefined
}

/**
 * Checks the shape down to the single failure, so one malformed clip rejects the whole value and
 * the tagging code can rely on the declared type.
 */
function isCloneDiagnostics(value: unknown): value is CloneDiagnostics {
  return (
    isRecord(value) &&
    typeof value.operation === 'string' &&
    typeof value.inspectedClipCount === 'number' &&
    typeof value.affectedClipCount === 'number' &&
    isListOf(value.affectedClips, isAffectedClip)
  )
}

function isAffectedClip(clip: Details): boolean {
  return typeof clip.clipType === 'string' && isListOf(clip.failures, isCloneFailure)
}

function isCloneFailure(failure: Details): boolean {
  return typeof failure.path === 'string' && typeof failure.kind === 'string'
}

/**
 * An empty list passes, because `every` holds for no entries.
 */
function isListOf(value: unknown, matches: (entry: Details) => boolean): boolean {
  return Array.isArray(value) && value.every((entry) => isRecord(entry) && matches(entry))
}

function markedDetails(event: ErrorEvent, marker: string): Details | undefined {
  const [first, details] = consoleArgumentsOf(event)
  return first === marker && isRecord(details) ? details : undefined
}

/**
 * Only null and undefined count as unknown: `false` and 0 become 'false' and '0', which matters
 * for flags such as `bodyUsedBeforeRead`.
 */
function tagOf(value: unknown): string {
  return value === undefined || value === null ? 'unknown' : String(value)
}

function shortTagOf(value: string | undefined): string {
  return tagOf(value).slice(0, MAX_TAG_CHARS)
}
