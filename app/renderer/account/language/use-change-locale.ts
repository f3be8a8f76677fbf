/*
 * Hands out a callback that switches the language. The desktop app restarts in the new locale;
 * elsewhere the choice is stored first, and the router then moves to the same path under the new
 * locale, query included.
 */
import { useCallback } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import {
  isSupportedLocale,
  localizePath,
  restartIn,
  stripLocalePrefix,
} from '../../foundation/locale/index.ts'

/** Starts the page again in another language. */
export function useChangeLocale(): (locale: string) => void {
  const { domain } = useDomain()
  const { isDesktopApp } = useDesktopApp()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()

  return useCallback(
    (locale) => {
      // The parameter may be any string, so an unsupported one is dropped before anything is
      // stored or restarted.
      if (!isSupportedLocale(locale)) return
      if (isDesktopApp) return restartIn(locale)
      domain.getLocaleContext().persistLocale({ locale })
      void navigate(localizePath(locale, stripLocalePrefix(pathname)) + search)
    },
    [domain, isDesktopApp, navigate, pathname, search],
  )
}
