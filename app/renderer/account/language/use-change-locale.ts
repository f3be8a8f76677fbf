import { useCallback } from 'react'
import { useLocation, useNavigate } from 'react-router'

import { useDomain } from '../../foundation/api/index.ts'
import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import {
  isSupportedLocale,
  localizePath,
  stripLocalePrefix,
} from '../../foundation/locale/index.ts'

/** Stores a language and starts the page again in it. */
export function useChangeLocale(): (locale: string) => void {
  const { domain } = useDomain()
  const { isDesktopApp } = useDesktopApp()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()

  return useCallback(
    (locale) => {
      if (!isSupportedLocale(locale)) return
      domain.getLocaleContext().persistLocale({ locale })
      if (isDesktopApp) window.location.reload()
      else void navigate(localizePath(locale, stripLocalePrefix(pathname)) + search)
    },
    [domain, isDesktopApp, navigate, pathname, search],
  )
}
