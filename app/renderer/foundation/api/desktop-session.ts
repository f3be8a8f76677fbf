import type { Session } from '@kavrix/service-records'
import { useEffect } from 'react'

import { getAppConfig } from '../configuration/index.ts'
import { hasDesktopBridge, requireDesktopBridge } from '../desktop/index.ts'
import { type CookieStore, createDesktopCookieStore } from './cookie-store.ts'
import { domainLogger } from './domain-logger.ts'
import { createDomain, type Domain } from './domain.ts'

export function createDesktopDomain(): Domain {
  return createDomain({ cookie: createDesktopCookieStore(localStorage) })
}

/** Whether a whole session is stored; whether the service accepts it shows at the next request. */
export function isDesktopSignedIn(): boolean {
  return createDesktopDomain().getSessionContext().fetchMe() !== null
}

/** Null outside the desktop application. */
export function readDesktopSession(): { cookie: CookieStore; session: Session | null } | null {
  if (!hasDesktopBridge()) return null
  const cookie = createDesktopCookieStore(localStorage)
  return { cookie, session: createDomain({ cookie }).getSessionContext().fetchMe() }
}

/** The languages to try in order, the chosen one first; null outside the desktop application. */
export function desktopPreferredLocales(): string[] | null {
  if (!hasDesktopBridge()) return null
  const stored = createDesktopCookieStore(localStorage).get(getAppConfig().LOCALE_COOKIE)
  return stored ? [stored, ...navigator.languages] : [...navigator.languages]
}

/** Uses up sign-in hand-offs, which would otherwise wait for the next sign-in screen. */
export function useIgnoreHandoffWhenSignedIn(): void {
  useEffect(
    () =>
      requireDesktopBridge().auth.onHandoff(() => {
        domainLogger.debug('A sign-in handoff arrived while already signed in; it is not needed')
      }),
    [],
  )
}
