/*
 * Names the settings pages and reports the view of one as an analytics event.
 */
import { SETTINGS_TABS, trackEvent } from '../../foundation/analytics/index.ts'

export type SettingsPage = 'account' | 'connections' | 'help'

export function trackSettingsViewed(page: SettingsPage): void {
  trackEvent({ eventName: 'settings_viewed', payload: { settings_tab: SETTINGS_TABS[page] } })
}
