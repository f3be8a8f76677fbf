/*
 * Turns session changes into one current identity and passes it on: to components through a small
 * external store, to error reporting, and to the analytics services when the user id is new. The
 * current identity and the last identified user id live at module level, so two syncs running at
 * once would overwrite each other's state. Services whose scripts may arrive late are reached
 * through retries or a queue, so a sync can start before they have loaded.
 */
import { useSyncExternalStore } from 'react'

import type { User } from '../api/index.ts'
import { setReportedUser } from '../error-reporting/index.ts'
import { retryUntil, withProductAnalytics } from './product-analytics.ts'
import { sessionAnalyticsCall } from './session-analytics.ts'

/**
 * The retry helper tries once at once and then up to 20 times more, so a call waits about 10
 * seconds (20 × 500 ms) before it is given up.
 */
const IDENTIFY_RETRY_MS = 500

export type AnalyticsIdentity = {
  user: Pick<User, 'id' | 'email' | 'username' | 'createdAt' | 'socialNetworks'>
  isInternal: boolean
  locale: string
  theme: string
}

export type IdentitySync<Session> = {
  /** Calls its listener at once with the current value and again with every later one. */
  onSessionChange: (listener: (session: Session | undefined) => void) => () => void
  toIdentity: (session: Session) => AnalyticsIdentity
  siteTagId: string
}

const readers = new Set<() => void>()
let currentIdentity: AnalyticsIdentity | null = null
let identifiedUserId: string | undefined

/** Keeps every outside service's idea of the signed-in person in step with the session. */
export function syncAnalyticsIdentity<Session>({
  onSessionChange,
  toIdentity,
  siteTagId,
}: IdentitySync<Session>): () => void {
  return onSessionChange((session) => {
    const identity = session === undefined ? null : toIdentity(session)
    setAnalyticsIdentity(identity)
    setReportedUser(identity && reportedUserOf(identity))
    // Compared by id alone: a new locale or theme for the same user reaches the store and error
    // reporting, but does not identify the user again.
    if (identity && identity.user.id !== identifiedUserId) {
      identifiedUserId = identity.user.id
      identifyEverywhere(identity, siteTagId)
    }
    // Resets after a sign-out only when somebody had been identified, so a page that starts signed
    // out resets nothing. Clearing the id lets the same user be identified again at the next
    // sign-in.
    if (!identity && identifiedUserId !== undefined) {
      identifiedUserId = undefined
      withProductAnalytics((analytics) => analytics.reset(), IDENTIFY_RETRY_MS)
    }
  })
}

export function useAnalyticsIdentity(): AnalyticsIdentity | null {
  // The snapshot must be the stored object itself: one built on each read would look changed every
  // time and make React render without end.
  return useSyncExternalStore(subscribe, () => currentIdentity)
}

function subscribe(reader: () => void): () => void {
  readers.add(reader)
  return () => readers.delete(reader)
}

function setAnalyticsIdentity(identity: AnalyticsIdentity | null): void {
  currentIdentity = identity
  for (const reader of readers) reader()
}

function reportedUserOf({ user }: AnalyticsIdentity) {
  // Networks with an empty value are left out: `{ youtube: {…}, tiktok: null }` becomes `youtube`,
  // and no connection at all gives an empty text.
  const connected = Object.entries(user.socialNetworks ?? {}).filter(([, network]) => network)
  return {
    id: user.id,
    email: user.email,
    username: user.username,
    created_at: user.createdAt,
    connected_networks: connected.map(([name]) => name).join(','),
  }
}

function identifyEverywhere(identity: AnalyticsIdentity, siteTagId: string): void {
  const { user, isInternal, locale, theme } = identity
  withProductAnalytics((analytics) => {
    analytics.identify(user.id, {
      Email: user.email,
      Username: user.username,
      Locale: locale,
      Theme: theme,
      'Is Internal User': isInternal,
    })
  }, IDENTIFY_RETRY_MS)
  if (siteTagId) identifyOnSiteTag(siteTagId, user.id)
  // Internal users are never named to session analytics; the other two services still receive
  // their id.
  if (!isInternal) {
    const { email, username } = user
    sessionAnalyticsCall('identify', user.id, { email, username })
  }
}

function identifyOnSiteTag(siteTagId: string, userId: string): void {
  retryUntil(() => {
    const { gtag } = window as { gtag?: (...command: unknown[]) => void }
    gtag?.('config', siteTagId, { user_id: userId })
    // The inline site tag script defines `gtag`, and until it has run the optional call does
    // nothing and false asks for another try.
    return gtag !== undefined
  }, IDENTIFY_RETRY_MS)
}
