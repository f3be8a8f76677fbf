import type { RouteObject } from 'react-router'

import { desktopSignInLoader } from '../account/sign-in/sign-in-loader.ts'
import {
  declaredNamespaces,
  FALLBACK_LOCALE,
  getI18n,
  isSupportedLocale,
  normalizedPattern,
  type RouteNamespaceTable,
} from '../foundation/locale/index.ts'
import { HydrateFallback } from '../shell/hydrate-fallback.tsx'
import { notFoundClientLoader } from './desktop/not-found-loader.ts'
import { desktopIndexClientLoader, signedInLayoutClientLoader } from './desktop/session-loaders.ts'
import {
  RootApp,
  rootDataOf,
  RootErrorBoundary,
  rootShouldRevalidate,
  routeNamespacesMiddleware,
} from './root/index.ts'
import { ROUTE_NAMESPACES } from './route-namespaces.ts'
import { SIGNED_IN_ROUTES } from './signed-in-routes.ts'

const UPDATE_GATE: RouteObject = {
  id: 'routes/desktop/update-gate',
  handle: { i18n: ['common', 'desktop'] },
  lazy: {
    Component: async () => (await import('./desktop/update-gate-route.tsx')).UpdateGateRoute,
  },
  children: [
    {
      id: 'routes/desktop/index',
      index: true,
      loader: desktopIndexClientLoader,
      Component: Nothing,
    },
    {
      id: 'routes/desktop/sign-in',
      path: 'sign-in',
      handle: { i18n: ['common', 'desktop'] },
      loader: desktopSignInLoader,
      lazy: { Component: async () => (await import('./desktop/sign-in-route.tsx')).SignInRoute },
    },
    {
      id: 'routes/desktop/signed-in-layout',
      handle: { i18n: [...ROUTE_NAMESPACES.COMMON, 'desktop', 'workspace'] },
      loader: signedInLayoutClientLoader,
      lazy: {
        Component: async () => (await import('./desktop/signed-in-layout.tsx')).SignedInLayout,
      },
      children: SIGNED_IN_ROUTES,
    },
    {
      id: 'routes/desktop/not-found',
      path: '*',
      loader: notFoundClientLoader,
      Component: Nothing,
    },
  ],
}

export const ROUTE_NAMESPACE_TABLE = namespaceTableOf([UPDATE_GATE], '', ['not_found', 'error'])

export const ROUTE_MANIFEST: RouteObject[] = [
  {
    id: 'root',
    path: '',
    handle: { i18n: ['not_found', 'error'] },
    loader: () => {
      const { language } = getI18n()
      return rootDataOf(isSupportedLocale(language) ? language : FALLBACK_LOCALE)
    },
    middleware: [routeNamespacesMiddleware],
    shouldRevalidate: rootShouldRevalidate,
    Component: RootApp,
    ErrorBoundary: RootErrorBoundary,
    HydrateFallback,
    children: [UPDATE_GATE],
  },
]

/** What each path needs: the namespaces of its own route and of every route above it. */
function namespaceTableOf(
  routes: readonly RouteObject[],
  parentPath: string,
  inherited: RouteNamespaceTable[string],
): RouteNamespaceTable {
  const tables = routes.map((route) => {
    const path = normalizedPattern(`${parentPath}/${route.path ?? ''}`)
    const namespaces = [...new Set([...inherited, ...declaredNamespaces(route.handle)])]
    return route.children
      ? namespaceTableOf(route.children, path, namespaces)
      : { [path]: namespaces }
  })
  return Object.assign({}, ...tables)
}

function Nothing() {
  return null
}
