import type { EditorDocument } from '@kavrix/editor-document'
import { keepPreviousData, type QueryClient, skipToken, useQuery } from '@tanstack/react-query'

import { useDebouncedValue } from '../../design-system/index.ts'
import type { ResolveMediaPaths } from '../../editor/media-resolution/index.ts'
import { useHeadClipDocument } from '../../features/clip-documents/index.ts'
import { type Project, useDomain } from '../../foundation/api/index.ts'
import { type MediaStorage, usePlatformMediaStorage } from '../../foundation/desktop-app/index.ts'

/** Longer than the pause between two saves of somebody at work on a clip. */
const REST_MS = 8_000

const postersKey = (projectId: string) => ['document-poster', projectId]

let lastDrawing: Promise<unknown> = Promise.resolve()

/** One at a time: each takes a WebGL context, and one too many costs the stage its own. */
function drawPoster(
  document: EditorDocument,
  resolve: ResolveMediaPaths,
  options: { storage: MediaStorage; signal: AbortSignal },
) {
  const drawing = lastDrawing.then(async () => {
    const { renderPosterFrame } = await import('../../editor/players/poster-frame.ts')
    options.signal.throwIfAborted()
    return renderPosterFrame(document, resolve, options)
  })
  lastDrawing = drawing.catch(() => {})
  return drawing
}

/** Follows a project's saves once they pause. */
export function useRestingRevision(headRevision: number): number {
  return useDebouncedValue(headRevision, REST_MS)[0]
}

/** A picture drawn from the project's own document. */
export function useDocumentPoster(project: Project): Blob | undefined {
  const { domain } = useDomain()
  const storage = usePlatformMediaStorage()
  const revision = useRestingRevision(project.headRevision)
  const { data: document } = useHeadClipDocument(project, revision)
  return useQuery({
    queryKey: [...postersKey(project.projectId), revision],
    queryFn: document
      ? ({ signal }) => drawPoster(document, domain.getMediaContext().resolve, { storage, signal })
      : skipToken,
    staleTime: Infinity,
    retry: false,
    placeholderData: keepPreviousData,
  }).data
}

export function newestDrawnPoster(client: QueryClient, projectId: string): Blob | undefined {
  return client
    .getQueriesData<Blob>({ queryKey: postersKey(projectId) })
    .toSorted(([a], [b]) => Number(a[2]) - Number(b[2]))
    .findLast(([, poster]) => poster)?.[1]
}
