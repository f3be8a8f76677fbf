/*
 * Sends product events and checks them against the tracking plan on the way. A payload is first
 * reduced to values that can be tracked, then compared with the plan; departures are reported as a
 * warning, but the event is sent all the same. Exports take an extra step before that: a stored
 * list of ids stops an export that was already tracked.
 */
import type { CaptureOptions } from 'posthog-js'

import { readBuildEnv } from '../configuration/index.ts'
import { reportError } from '../error-reporting/index.ts'
import { storedJson } from '../stored-values/index.ts'
import { withProductAnalytics } from './product-analytics.ts'
import { type TrackedPayload, type TrackedValue, trackingPlanIssues } from './tracking-plan.ts'
import type { ProjectAnalytics, SourceMediaAnalytics } from './tracking-properties.ts'

/**
 * With 20 retries an event waits about 4 seconds for the library and is then dropped.
 */
const EVENT_RETRY_MS = 200
// Where nothing can be stored an export may be counted twice, which the insert id then evens out.
const storedExports = storedJson('kavrix.tracked_exports')
/**
 * The oldest ids go first: the 201st export pushes out the first one, which this list would then
 * no longer recognise.
 */
const MAX_TRACKED_EXPORTS = 200

export type TrackedEvent = {
  eventName: string
  payload: Readonly<Record<string, unknown>>
  options?: CaptureOptions
  insertId?: string
}

/** Sends an event as it is; what the tracking plan does not know of is reported beside it. */
export function trackEvent({ eventName, payload, options, insertId }: TrackedEvent): void {
  // Filtering comes before the check, so an optional value left undefined is simply absent, while
  // a required one shows up as missing.
  const properties = trackablePayload(payload)
  const issues = trackingPlanIssues(eventName, properties)
  if (issues.length > 0) {
    const guide = readBuildEnv('VITE_TRACKING_PLAN_GUIDE_URL') ?? ''
    reportError({
      level: 'warning',
      message: `Tracking plan: ${eventName} off the plan. What this means and what to do: ${guide}`,
      tags: { tracking_event: eventName },
      extra: { issues, keys: Object.keys(properties) },
    })
  }
  const sent = insertId ? { ...properties, $insert_id: insertId } : properties
  withProductAnalytics((analytics) => analytics.track(eventName, sent, options), EVENT_RETRY_MS)
}

export type TrackedExport = {
  /** The export's id: no export is counted twice. */
  insertId: string
  project: ProjectAnalytics | null
  video: SourceMediaAnalytics | null
}

export function trackProjectExported({ insertId, project, video }: TrackedExport): void {
  // The property helpers return null when a value such as the collection or the duration is
  // unknown. Leaving before the id is stored means a later call with complete values can still
  // count this export.
  if (!project || !video) {
    reportError({
      level: 'warning',
      message: 'Tracking plan: project_exported not sent, a required value is unknown',
      tags: { tracking_event: 'project_exported' },
      extra: { insertId, hasProject: project !== null, hasVideo: video !== null },
    })
    return
  }
  const tracked = trackedExports()
  if (tracked.includes(insertId)) return
  // The id is stored without waiting for the library, so a repeated call during that wait already
  // ends at the check above.
  storedExports.write([...tracked, insertId].slice(-MAX_TRACKED_EXPORTS))
  trackEvent({
    eventName: 'project_exported',
    payload: {
      project_id: project.id,
      output_type: project.outputType,
      collection_id: project.collectionId,
      export_type: 'download',
      duration_ms: video.durationMs,
      orientation: video.orientation,
    },
    insertId,
  })
}

/**
 * Drops null, undefined, plain objects and mixed arrays without a word; `{ a: 1, b: null }`
 * becomes `{ a: 1 }`.
 */
function trackablePayload(payload: Readonly<Record<string, unknown>>): TrackedPayload {
  const kept = Object.entries(payload).filter((entry): entry is [string, TrackedValue] =>
    isTrackable(entry[1]),
  )
  return Object.fromEntries(kept)
}

function isTrackable(value: unknown): value is TrackedValue {
  // An empty array passes, since no entry contradicts the rule.
  if (Array.isArray(value)) return value.every((entry) => typeof entry === 'string')
  return ['string', 'number', 'boolean'].includes(typeof value)
}

function trackedExports(): string[] {
  const stored = storedExports.read()
  // The stored value may have any shape: something other than an array counts as an empty list,
  // and entries that are not text are skipped.
  return Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : []
}
