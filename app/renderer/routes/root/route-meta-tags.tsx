import { useMatches } from 'react-router'

import { buildRouteMeta } from '../../shell/route-meta.ts'
import type { RouteHandle } from './route-handle.ts'

/** The window's title and the page's tags, as the deepest matched route declares them. */
export function RouteMeta() {
  const matches = useMatches()
  const handle = (matches.at(-1)?.handle ?? {}) as RouteHandle
  return buildRouteMeta(matches, handle.title ?? '', handle.description).map((entry) =>
    'title' in entry ? (
      <title key="title">{entry.title}</title>
    ) : (
      <meta key={entry.name} {...entry} />
    ),
  )
}
