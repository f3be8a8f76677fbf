import { type QueryClient, queryOptions, skipToken } from '@tanstack/react-query'

import type { Domain } from '../../foundation/api/index.ts'
import { renderQueryKey } from '../../foundation/live-events/index.ts'
import { renderViewOf } from './render-view.ts'
import { FIRST_LOOK, waitOf } from './render-waits.ts'

const POLL_MS = 3000

export type RenderRequest = { projectId: string; revision: number | null; fps: number }

/** One request for each project, revision and frame rate, for as long as the cache keeps its answer. */
export function renderRequestOptions(
  domain: Domain,
  cache: QueryClient,
  { projectId, revision, fps }: RenderRequest,
) {
  const request = async (saved: number) => {
    const render = await domain
      .getProjectRendersContext()
      .request(projectId, { revision: saved, fps }, FIRST_LOOK)
    cache.setQueryData(renderQueryKey(render.id), render)
    return render
  }
  return queryOptions({
    queryKey: ['renders', 'request', projectId, revision, fps],
    queryFn: revision === null ? skipToken : () => request(revision),
    staleTime: Infinity,
    retry: false,
  })
}

/** Progress is only polled. Of the end, live events usually tell first. */
export function renderPollOptions(domain: Domain, projectId: string, renderId: string | undefined) {
  return queryOptions({
    queryKey: renderQueryKey(renderId ?? ''),
    queryFn: renderId
      ? () => domain.getProjectRendersContext().get(projectId, renderId, waitOf(renderId))
      : skipToken,
    staleTime: POLL_MS,
    refetchIntervalInBackground: true,
    refetchInterval: ({ state: { data: render } }) => {
      const { kind } = renderViewOf({ revision: 0, render })
      return kind === 'ready' || kind === 'failed' ? false : POLL_MS
    },
  })
}
