export {
  type AnalyticsIdentity,
  syncAnalyticsIdentity,
  useAnalyticsIdentity,
} from './analytics-identity.ts'
export { type AnalyticsSettings, analyticsSettingsOf } from './analytics-settings.ts'
export { AnalyticsTags } from './analytics-tags.tsx'
export { trackEvent, type TrackedEvent, trackProjectExported } from './track-event.ts'
export type { Icp, Orientation } from './tracking-plan.ts'
export {
  icpOf,
  orientationOf,
  type ProjectAnalytics,
  projectAnalyticsProps,
  SETTINGS_TABS,
  type SourceMediaAnalytics,
  sourceMediaAnalyticsProps,
  sourceVideoTrackingProps,
} from './tracking-properties.ts'
