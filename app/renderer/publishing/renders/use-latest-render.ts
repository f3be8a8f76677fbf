import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

import { useDomain } from '../../foundation/api/index.ts'
import { renderQueryKey } from '../../foundation/live-events/index.ts'
import { renderPollOptions, type RenderRequest, renderRequestOptions } from './render-queries.ts'
import { type PlayableRender, renderViewOf } from './render-view.ts'
import { waitForRender } from './render-waits.ts'

const PLAYER_FPS = 30

/** A playable render of a revision. The one before it stays shown until the new one is ready. */
export function useLatestRender(projectId: string, revision: number | null) {
  const cache = useQueryClient()
  const { view, retry } = useRenderRequest({ projectId, revision, fps: PLAYER_FPS })
  const [shown, setShown] = useState<{ render: PlayableRender; isRenewing: boolean }>()
  if (view.kind === 'ready') {
    const { render } = view
    const isRenewed = shown?.isRenewing && render.videoUrl !== shown.render.videoUrl
    if (render.id !== shown?.render.id || isRenewed) setShown({ render, isRenewing: false })
  }
  /** For a link that has expired. */
  const renewShownLink = () => {
    if (!shown) return
    setShown({ ...shown, isRenewing: true })
    void cache.invalidateQueries({ queryKey: renderQueryKey(shown.render.id) })
  }
  return { view, shownRender: shown?.render ?? null, retry, renewShownLink }
}

function useRenderRequest(request: RenderRequest) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const options = renderRequestOptions(domain, cache, request)
  const { data: requested, error: requestError } = useQuery(options)
  const { projectId, revision } = request
  const id = requested?.id
  const { data: polled } = useQuery(renderPollOptions(domain, projectId, id))
  const view = renderViewOf({ revision, requestError, render: polled ?? requested })
  const isOver = view.kind === 'ready' || view.kind === 'failed'
  useEffect(
    () =>
      id === undefined || isOver ? undefined : waitForRender(domain, { projectId, id }, 'preview'),
    [domain, projectId, id, isOver],
  )
  return {
    view,
    retry: () => void cache.resetQueries({ queryKey: options.queryKey, exact: true }),
  }
}
