/*
 * Draws a project's poster from its document in the browser and caches it by project and revision.
 * Requests are chained through one module-wide promise, so all users of the hook wait in the same
 * queue.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import { keepPreviousData, skipToken, useQuery } from '@tanstack/react-query'

import type { ResolveMediaPaths } from '../../editor/media-resolution/index.ts'
import { useHeadClipDocument } from '../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../foundation/api/index.ts'

let lastDrawing: Promise<unknown> = Promise.resolve()

/** One at a time: each takes a WebGL context, and one too many costs the stage its own. */
function drawPoster(document: EditorDocument, resolve: ResolveMediaPaths, signal: AbortSignal) {
  const drawing = lastDrawing.then(async () => {
    const { renderPosterFrame } = await import('../../editor/players/poster/index.ts')
    // The wait in the queue may be long, so a request cancelled meanwhile stops here, before any
    // drawing.
    signal.throwIfAborted()
    return renderPosterFrame(document, resolve, signal)
  })
  // The queue swallows a failure so later drawings still run; the caller gets the unswallowed
  // promise and sees the error.
  lastDrawing = drawing.catch(() => {})
  return drawing
}

/** A picture drawn from the project's own document. */
export function useDocumentPoster(project: Project): Blob | undefined {
  const { domain } = useDomain()
  const { data: document } = useHeadClipDocument(project, project.headRevision)
  return useQuery({
    queryKey: ['document-poster', project.projectId, project.headRevision],
    queryFn: document
      ? ({ signal }) => drawPoster(document, domain.getMediaContext().resolve, signal)
      : skipToken,
    staleTime: Infinity,
    retry: false,
    placeholderData: keepPreviousData,
  }).data
}
