import type { AnalyticsIdentity } from '../foundation/analytics/index.ts'
import type { User } from '../foundation/api/index.ts'
import type { Locale } from '../foundation/locale/index.ts'
import { isInternalAccount } from '../foundation/session/index.ts'
import type { ResolvedTheme } from '../foundation/theme/index.ts'

export type AnalyticsSession = { user: User; locale: Locale; theme: ResolvedTheme }

type Listener = (session: AnalyticsSession | undefined) => void

const listeners = new Set<Listener>()
let current: AnalyticsSession | undefined

export function publishAnalyticsSession(session: AnalyticsSession | undefined): void {
  current = session
  for (const listener of listeners) listener(session)
}

export function onAnalyticsSessionChange(listener: Listener): () => void {
  listeners.add(listener)
  listener(current)
  return () => listeners.delete(listener)
}

export function toAnalyticsIdentity({ user, locale, theme }: AnalyticsSession): AnalyticsIdentity {
  const { id, email, username, createdAt, socialNetworks } = user
  return {
    user: { id, email, username, createdAt, socialNetworks },
    isInternal: isInternalAccount(email),
    locale,
    theme,
  }
}
