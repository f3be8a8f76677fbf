/*
 * Reports a page view when the path or its route parameters change, to product analytics if it has
 * loaded and to the `dataLayer` array that the tag scripts read. Ids in the path are replaced by
 * parameter names, so that views of different projects share one route label.
 */
import { useEffect } from 'react'
import { type Params, useLocation, useMatches } from 'react-router'

import { readBuildEnv } from '../configuration/index.ts'
import { loadedProductAnalytics } from './product-analytics.ts'

const PAGE_VIEW_DATA_LAYER_EVENT = readBuildEnv('VITE_PAGE_VIEW_EVENT') ?? 'kavrix_page_view'

export type PageViewProperties = Readonly<Record<string, unknown>>

export function usePageViewTracking(isEnabled: boolean, extra?: PageViewProperties): void {
  const { pathname } = useLocation()
  // As text, the parameters stay the same while only the query changes.
  const parameterText = JSON.stringify(useMatches().at(-1)?.params ?? {})

  // `extra` is compared by reference: a caller that builds a new object on every render would send
  // a page view on every render.
  useEffect(() => {
    if (isEnabled) sendPageView(pathname, JSON.parse(parameterText), extra)
  }, [isEnabled, pathname, parameterText, extra])
}

function sendPageView(path: string, parameters: Params, extra?: PageViewProperties): void {
  const { collectionId, projectId } = parameters
  const route = routeLabelOf(path, parameters)
  // A missing id adds no key at all, and `extra` comes last, so it wins over an id of the same
  // name.
  const properties = {
    ...(collectionId && { collection_id: collectionId }),
    ...(projectId && { project_id: projectId }),
    ...extra,
  }
  loadedProductAnalytics()?.track('$mp_web_page_view', { $url_route: route, ...properties })
  dataLayer().push({
    event: PAGE_VIEW_DATA_LAYER_EVENT,
    page_url: window.location.href,
    customProperties: { route, ...properties },
  })
}

/** The path with every id replaced by the name of its parameter. */
export function routeLabelOf(path: string, parameters: Readonly<Params>): string {
  // With `locale` `en` and `projectId` `p1`, `/en/projects/p1` becomes `/projects/[projectId]`.
  // The locale is dropped only as the first segment, and a bare `/en` gives `/`.
  const { locale, ...named } = parameters
  const segments = path.split('/').filter(Boolean)
  if (locale !== undefined && segments[0] === locale) segments.shift()
  const labels = segments.map((segment) => {
    const match = Object.entries(named).find(([, value]) => value === segment)
    if (!match) return segment
    return match[0] === '*' ? '[...slug]' : `[${match[0]}]`
  })
  return `/${labels.join('/')}`
}

function dataLayer(): unknown[] {
  const page = window as Window & { dataLayer?: unknown[] }
  // Creates the array when no tag script has done so yet; those scripts keep an existing one.
  page.dataLayer ??= []
  return page.dataLayer
}
