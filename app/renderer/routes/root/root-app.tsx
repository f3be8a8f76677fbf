import { QueryClientProvider } from '@tanstack/react-query'
import { NuqsAdapter } from 'nuqs/adapters/react-router/v8'
import { useState } from 'react'
import { Outlet, ScrollRestoration, useLoaderData, useMatches } from 'react-router'

import { AnalyticsTags } from '../../foundation/analytics/index.ts'
import { readDesktopSession } from '../../foundation/api/index.ts'
import { createDesktopApp, WEB_PAGE_APP } from '../../foundation/desktop-app/index.ts'
import { useRouteNamespaceLoader } from '../../foundation/locale/index.ts'
import type { ResolvedTheme } from '../../foundation/theme/index.ts'
import { AppProviders } from '../../shell/app-providers.tsx'
import { createAppQueryClient } from './query-client.ts'
import type { RootData } from './root-data.ts'
import type { RouteHandle } from './route-handle.ts'
import { RouteMeta } from './route-meta-tags.tsx'

export function RootApp() {
  const data = useLoaderData<RootData>()
  const [queryClient] = useState(createAppQueryClient)
  const [desktopSession] = useState(readDesktopSession)
  const [desktopApp] = useState(() => (desktopSession ? createDesktopApp() : WEB_PAGE_APP))
  const forcedTheme = useForcedTheme()
  useRouteNamespaceLoader()

  return (
    <NuqsAdapter>
      <QueryClientProvider client={queryClient}>
        <AnalyticsTags config={data.analytics} />
        <AppProviders
          initialSession={desktopSession ? desktopSession.session : data.session}
          initialUser={data.user}
          sessionCookie={desktopSession?.cookie}
          desktopApp={desktopApp}
          locale={data.locale}
          initialTheme={data.theme}
          forcedTheme={forcedTheme}
        >
          <RouteMeta />
          <Outlet />
          <ScrollRestoration />
        </AppProviders>
      </QueryClientProvider>
    </NuqsAdapter>
  )
}

/** The theme of the deepest matched route that asks for one. */
function useForcedTheme(): ResolvedTheme | undefined {
  const themes = useMatches().map((match) => (match.handle as RouteHandle | undefined)?.theme)
  return themes.findLast((theme) => theme === 'light' || theme === 'dark')
}
