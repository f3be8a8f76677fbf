/*
 * Describes the permitted events as strict schemas and turns every departure of a payload into a
 * readable line. The event name is looked up first, then its schema is applied, and finally come
 * the rules that depend on two fields together, which the schemas do not express. The result is a
 * list of texts, empty when the event fits; nothing here throws or blocks an event.
 */
import { z } from 'zod/mini'

const product = z.enum(['repurpose', 'autoedit'])
const orientation = z.enum(['horizontal', 'vertical', 'square'])
const icp = z.enum([
  'podcaster',
  'streamer',
  'youtuber',
  'short',
  'expert',
  'business',
  'agency',
  'clipper',
  'other',
])

/**
 * Derived from the schema, so a value added to the list above reaches the type and the check
 * together.
 */
export type Orientation = z.infer<typeof orientation>
export type Icp = z.infer<typeof icp>

/** Every event the page may send, and all that each may say. */
const TRACKING_PLAN = {
  account_sign_in_failed: z.strictObject({
    sign_in_failure_reason: z.enum(['script_load', 'no_credential', 'api_error']),
  }),
  creation_suggestion_clicked: z.strictObject({
    product,
    has_video: z.boolean(),
    icp: z.optional(icp),
  }),
  creation_started: z.strictObject({
    product: z.optional(product),
    icp: z.optional(icp),
    media_count: z.number(),
    source_duration_ms: z.optional(z.number()),
    source_orientation: z.optional(orientation),
    source_resolution: z.optional(z.string()),
  }),
  media_added: z.strictObject({
    media_source: z.enum([
      'local',
      'webcam',
      'screen',
      'webcam_and_screen',
      'youtube',
      'twitch_vod',
      'twitch_clip',
    ]),
    file_size_in_mb: z.optional(z.number()),
    source_duration_ms: z.optional(z.number()),
    source_orientation: z.optional(orientation),
    source_resolution: z.optional(z.string()),
  }),
  $mp_web_page_view: z.strictObject({
    $url_route: z.string(),
    collection_id: z.optional(z.string()),
    project_id: z.optional(z.string()),
  }),
  onboarding_viewed: z.strictObject({
    onboarding_step: z.enum(['type_of_client', 'content_type']),
  }),
  project_exported: z.strictObject({
    project_id: z.string(),
    output_type: z.enum(['clip', 'video']),
    collection_id: z.string(),
    export_type: z.enum(['publish', 'download']),
    publish_platform: z.optional(z.enum(['tiktok', 'youtube', 'instagram'])),
    publish_format: z.optional(z.enum(['short', 'video', 'reel', 'story'])),
    scheduled: z.optional(z.boolean()),
    scheduled_date: z.optional(z.string()),
    duration_ms: z.number(),
    orientation,
    source_platform: z.optional(z.enum(['local', 'youtube', 'twitch'])),
    source_video_id: z.optional(z.string()),
    source_video_url: z.optional(z.string()),
  }),
  settings_viewed: z.strictObject({
    settings_tab: z.enum(['account', 'connections', 'help', 'advanced', 'notifications']),
  }),
}

/**
 * Follows the keys of the plan, so adding an event there is enough to make its name known here.
 */
export type TrackedEventName = keyof typeof TRACKING_PLAN

export type TrackedValue = string | number | boolean | readonly string[]
export type TrackedPayload = Readonly<Record<string, TrackedValue>>

/**
 * Typed as unknown so that `includes` accepts whatever the payload holds, even a missing source.
 */
const IMPORTED_SOURCES: readonly unknown[] = ['youtube', 'twitch_vod', 'twitch_clip']
const UNKNOWN_OF_IMPORTS = ['file_size_in_mb', 'source_orientation', 'source_resolution']

/** How an event departs from the plan, one line for each way. */
export function trackingPlanIssues(eventName: string, payload: TrackedPayload): string[] {
  // An unknown name ends the check here, because without a schema there is nothing to compare the
  // payload with.
  if (!isTrackedEvent(eventName)) return [`${eventName}: not an FE event of the Tracking Plan`]
  const { error } = TRACKING_PLAN[eventName].safeParse(payload)
  // A payload that fits has no error, which gives an empty list. One schema issue can yield
  // several lines, hence the flattening.
  const issues = error?.issues.flatMap((issue) => issueTexts(eventName, payload, issue)) ?? []
  return [...issues, ...extraRuleIssues(eventName, payload)]
}

function isTrackedEvent(name: string): name is TrackedEventName {
  // Looks at own keys only; with `in`, an inherited name such as `toString` would pass as an
  // event.
  return Object.hasOwn(TRACKING_PLAN, name)
}

function issueTexts(eventName: string, payload: TrackedPayload, issue: z.core.$ZodIssue): string[] {
  const place = [eventName, ...issue.path].join('.')
  // Has to come first: this issue belongs to the whole object and its path is empty, so the lookup
  // below would find no value and call it missing. The unknown names are in `issue.keys`, and each
  // gets its own line.
  if (issue.code === 'unrecognized_keys') {
    return issue.keys.map((key) => `${place}.${key}: not in the Tracking Plan`)
  }
  const value = payload[String(issue.path[0])]
  // The schema reports an absent enum as a wrong value and an absent number as a wrong type.
  // Testing for undefined before either code gives both the same clear message.
  if (value === undefined) return [`${place}: missing, the Tracking Plan requires it`]
  if (issue.code === 'invalid_value') {
    // For `settings_tab: 'billing'` the line reads `settings_viewed.settings_tab: "billing" is not
    // one of account / connections / …`.
    return [`${place}: ${JSON.stringify(value)} is not one of ${issue.values.join(' / ')}`]
  }
  if (issue.code === 'invalid_type') {
    // `typeof` would call an array an object, so arrays are named separately. A `media_count` of
    // `'3'` gives `expected number, got string`.
    const type = Array.isArray(value) ? 'array' : typeof value
    return [`${place}: expected ${issue.expected}, got ${type}`]
  }
  return [`${place}: ${issue.message}`]
}

function extraRuleIssues(eventName: TrackedEventName, payload: TrackedPayload): string[] {
  const source = payload.media_source
  // Concerns `media_added` alone, and there only media that comes from another platform; uploads
  // and recordings may carry all of these fields.
  if (eventName !== 'media_added' || !IMPORTED_SOURCES.includes(source)) return []
  // Presence counts, not truth: a file size of 0 is still reported as sent.
  const sent = (key: string) => payload[key] !== undefined
  const issues = UNKNOWN_OF_IMPORTS.filter(sent).map(
    (key) => `${eventName}.${key}: not sent for imported sources`,
  )
  // A clip with both `file_size_in_mb` and `source_duration_ms` yields two lines; the same payload
  // from `youtube` yields one, as its duration is allowed.
  return source === 'twitch_clip' && sent('source_duration_ms')
    ? [...issues, `${eventName}.source_duration_ms: not sent for a pasted twitch_clip`]
    : issues
}
