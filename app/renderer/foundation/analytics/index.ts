export { type AnalyticsIdentity, syncAnalyticsIdentity } from './analytics-identity.ts'
export { type AnalyticsSettings, analyticsSettingsOf } from './analytics-settings.ts'
export { AnalyticsTags } from './analytics-tags.tsx'
export { trackEvent, type TrackedEvent, trackProjectExported } from './track-event.ts'
export type { Icp } from './tracking-plan.ts'
export {
  icpOf,
  orientationOf,
  type ProjectAnalytics,
  projectAnalyticsProps,
  SETTINGS_TABS,
  sourceMediaAnalyticsProps,
  sourceVideoTrackingProps,
} from './tracking-properties.ts'
