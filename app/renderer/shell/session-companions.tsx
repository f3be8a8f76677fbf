/*
 * Components that draw nothing and run effects for as long as they are mounted. They pass the
 * user, locale and theme on to analytics, save the current locale as the user's language, and keep
 * the stream of user events running.
 */
import { useEffect } from 'react'

import { syncAnalyticsIdentity } from '../foundation/analytics/index.ts'
import { useDomain } from '../foundation/api/index.ts'
import { useUserEventsStream } from '../foundation/live-events/index.ts'
import { useAppLocale } from '../foundation/locale/index.ts'
import { useUser } from '../foundation/session/index.ts'
import { useTheme } from '../foundation/theme/index.ts'
import {
  onAnalyticsSessionChange,
  publishAnalyticsSession,
  toAnalyticsIdentity,
} from './analytics-session.ts'

export function AnalyticsIdentitySync() {
  const { domain } = useDomain()
  const { user } = useUser()
  const { resolvedTheme } = useTheme()
  const locale = useAppLocale()

  useEffect(
    () =>
      syncAnalyticsIdentity({
        onSessionChange: onAnalyticsSessionChange,
        toIdentity: toAnalyticsIdentity,
        siteTagId: domain.config.GOOGLE_ANALYTICS_ID,
      }),
    [domain],
  )
  useEffect(() => {
    // Publishes again when the user, locale or theme changes, and publishes undefined when there
    // is no user.
    publishAnalyticsSession(user ? { user, locale, theme: resolvedTheme } : undefined)
  }, [user, locale, resolvedTheme])
  return null
}

/** The service writes to people in the language they last used here. */
export function UserLanguageSync() {
  const { domain } = useDomain()
  const { user } = useUser()
  const locale = useAppLocale()
  const preferences = user?.preferences

  useEffect(() => {
    // Ends the effect once the saved language equals the locale, so an unchanged one is not sent
    // again. The update also carries the current nps value, or false where none is known. A
    // failure is only logged; the next try comes when a dependency changes.
    if (!user || preferences?.language === locale) return
    domain
      .getUsersContext()
      .updatePreferences({ language: locale, nps: preferences?.nps ?? false })
      .catch((error: unknown) => console.warn('Failed to update user preferences', error))
  }, [domain, user, preferences, locale])
  return null
}

export function UserEventsSubscriber() {
  useUserEventsStream()
  return null
}
