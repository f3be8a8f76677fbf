import './scrollbars.css'

import { type ReactNode, useCallback, useState } from 'react'
import { useNavigate } from 'react-router'

import { Toaster, TooltipProvider } from '../design-system/index.ts'
import {
  type CookieStore,
  DomainProvider,
  type Session,
  type User,
} from '../foundation/api/index.ts'
import {
  type DesktopApp,
  DesktopAppContext,
  WEB_PAGE_APP,
} from '../foundation/desktop-app/index.ts'
import { appPath, type Locale } from '../foundation/locale/index.ts'
import { ConfiguredGoogleOAuthProvider, SessionProvider } from '../foundation/session/index.ts'
import {
  type ResolvedTheme,
  type ThemePreference,
  ThemeProvider,
} from '../foundation/theme/index.ts'
import { createLazyDomain } from './lazy-domain.ts'
import { NavigationLoadingBar } from './navigation-loading-bar.tsx'
import {
  useHorizontalWheelScroll,
  useScrollingMarker,
  useServiceWorkerRegistration,
} from './page-behaviours.ts'
import {
  AnalyticsIdentitySync,
  UserEventsSubscriber,
  UserLanguageSync,
} from './session-companions.tsx'

export type AppProvidersProps = {
  initialSession: Session | null
  initialUser: User | null
  /** The visitor's, where the first load reports one. */
  country?: string
  /** Where the API client keeps the session; the client has a store of its own otherwise. */
  sessionCookie?: CookieStore
  desktopApp?: DesktopApp
  locale: Locale
  initialTheme?: ThemePreference
  forcedTheme?: ResolvedTheme
  children: ReactNode
}

/** What every page of the application stands in. */
export function AppProviders({
  initialSession,
  initialUser,
  country,
  sessionCookie,
  desktopApp = WEB_PAGE_APP,
  locale,
  initialTheme,
  forcedTheme,
  children,
}: AppProvidersProps) {
  const [domain] = useState(() => createLazyDomain(sessionCookie))
  const navigate = useNavigate()
  useScrollingMarker()
  useHorizontalWheelScroll()
  useServiceWorkerRegistration()

  const goToStart = useCallback(() => {
    const start = appPath('index', {}, locale)
    if (desktopApp.isDesktopApp) void navigate(start)
    else window.location.assign(start)
  }, [desktopApp, locale, navigate])

  return (
    <ThemeProvider
      defaultTheme="light"
      initialTheme={initialTheme}
      forcedTheme={forcedTheme}
      disableTransitionOnChange
    >
      <Toaster />
      <TooltipProvider>
        <NavigationLoadingBar />
        <DomainProvider domain={domain}>
          <SessionProvider
            initialSession={initialSession}
            initialUser={initialUser}
            country={country}
            onRemoveSession={goToStart}
          >
            <ConfiguredGoogleOAuthProvider>
              <AnalyticsIdentitySync />
              <UserLanguageSync />
              <UserEventsSubscriber />
              <DesktopAppContext value={desktopApp}>{children}</DesktopAppContext>
            </ConfiguredGoogleOAuthProvider>
          </SessionProvider>
        </DomainProvider>
      </TooltipProvider>
    </ThemeProvider>
  )
}
