/*
 * Translates the application's own data about creators, projects and media into the names and
 * units that the tracking plan expects. Values that are not known come back as null, undefined or
 * an absent key, which lets the caller decide whether an event can be sent.
 */
import type { CreatorType } from '../api/index.ts'
import type { Icp, Orientation } from './tracking-plan.ts'

/**
 * The record type demands an entry for every creator type, so a new one fails to compile until it
 * is mapped.
 */
const ICP_BY_CREATOR_TYPE: Readonly<Record<CreatorType, Icp>> = {
  PODCASTER: 'podcaster',
  STREAMER: 'streamer',
  YOUTUBER: 'youtuber',
  SHORTS_REELS: 'short',
  EXPERT: 'expert',
  BUSINESS: 'business',
  AGENCY: 'agency',
  CLIPPER: 'clipper',
  OTHER: 'other',
}

/** How the settings tabs are called in events. */
export const SETTINGS_TABS = {
  account: 'account',
  connections: 'connections',
  help: 'help',
  notifications: 'notifications',
} as const

export type ProjectAnalytics = { id: string; outputType: 'clip' | 'video'; collectionId: string }
export type SourceMediaAnalytics = { durationMs: number; orientation: Orientation }

export function icpOf(creatorType: CreatorType | null | undefined): Icp | undefined {
  return creatorType ? ICP_BY_CREATOR_TYPE[creatorType] : undefined
}

export function projectAnalyticsProps(project: {
  projectId: string
  type: 'CLIP' | 'VIDEO_EDIT'
  collectionId?: string | null
}): ProjectAnalytics | null {
  const { projectId, type, collectionId } = project
  // An export event requires a collection, so without one there are no properties; an empty text
  // counts as none.
  if (!collectionId) return null
  return { id: projectId, outputType: type === 'CLIP' ? 'clip' : 'video', collectionId }
}

export function sourceMediaAnalyticsProps(media: {
  width: number
  height: number
  durationSeconds: number
}): SourceMediaAnalytics | null {
  const orientation = orientationOf(media.width, media.height)
  // Written as a negated comparison so that NaN is refused along with zero and negative durations.
  // A length of 12.3456 seconds becomes 12346 ms.
  if (!orientation || !(media.durationSeconds > 0)) return null
  return { durationMs: Math.round(media.durationSeconds * 1000), orientation }
}

export function orientationOf(width: number, height: number): Orientation | undefined {
  // Ruled out before the comparison, since 0 × 0 would otherwise pass as square.
  if (width <= 0 || height <= 0) return undefined
  if (width === height) return 'square'
  return width > height ? 'horizontal' : 'vertical'
}

export function sourceVideoTrackingProps(video: {
  width?: number | null
  height?: number | null
  durationMs?: number | null
}): Record<string, string | number | undefined> {
  const { width, height, durationMs } = video
  // Spreading a false, null or 0 adds nothing. A duration of 0 is kept, but a width or height of 0
  // drops both picture fields: 1080 and 1920 without a duration give `vertical` and `1080x1920`
  // alone.
  return {
    ...(durationMs !== null && durationMs !== undefined && { source_duration_ms: durationMs }),
    ...(width &&
      height && {
        source_orientation: orientationOf(width, height),
        source_resolution: `${width}x${height}`,
      }),
  }
}
