import type { MiddlewareFunction, ShouldRevalidateFunction } from 'react-router'

import { loadRouteNamespaces } from '../../foundation/locale/index.ts'

/** No screen shows before its texts are there. */
export const routeNamespacesMiddleware: MiddlewareFunction = async ({ pattern }, next) => {
  await loadRouteNamespaces({ pattern })
  return next()
}

export const rootShouldRevalidate: ShouldRevalidateFunction = ({
  formMethod,
  currentUrl,
  nextUrl,
  currentParams,
  nextParams,
  defaultShouldRevalidate,
}) => {
  const mayHaveChanged =
    formMethod !== undefined ||
    currentUrl.href === nextUrl.href ||
    currentParams.locale !== nextParams.locale
  return mayHaveChanged && defaultShouldRevalidate
}
