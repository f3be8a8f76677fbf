/*
 * Drives the import sheet: it joins the page history, the state of the connections and the
 * mutation that imports a video. Picks and pasted links either start an import at once or open a
 * page that asks for more. Success reports the media and closes the sheet, while a failure leads
 * to a page that fits it or to a toast. Each import carries the navigation count from its start,
 * which is how a late failure is recognised.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'

import { type ChannelVideo, SocialImportError, useDomain } from '../../../foundation/api/index.ts'
import { type VideoLinkSource, youtubeIdOfLink } from '../links/index.ts'
import {
  EMPTY_IMPORT_VIDEO,
  importErrorToPage,
  type ImportRequest,
  importSocialVideo,
  type ImportStep,
  type ImportVideo,
  importVideoOf,
  type OnImported,
  useImportFailureToast,
} from '../server-import/index.ts'
import { useImportSheetHistory } from './use-import-sheet-history.ts'
import { useSocialConnections } from './use-social-connections.ts'

/** Of a longer stream, most people want only a part. */
const FULL_IMPORT_LIMIT_MS = 2 * 3_600_000

type ImportSheetOptions = {
  projectId?: string
  startStep?: ImportStep
  onImported: OnImported
  onClose: () => void
}
/**
 * These are the mutation's variables, so its callbacks get the values of the import they belong to
 * and not those of a later one.
 */
type SheetImport = { request: ImportRequest; video: ImportVideo; navigationCount: number }

export type ImportSheet = ReturnType<typeof useImportSheet>

export function useImportSheet({ projectId, startStep, onImported, onClose }: ImportSheetOptions) {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const history = useImportSheetHistory(startStep)
  const connections = useSocialConnections()
  const showFailure = useImportFailureToast()

  // The reset also raises the navigation count, so an import that fails after closing opens no
  // page and shows no toast.
  function close(): void {
    history.reset()
    onClose()
  }

  const { mutate, isPending: isImporting } = useMutation({
    mutationFn: ({ request, video }: SheetImport) =>
      importSocialVideo(domain, cache, request, projectId, video.durationMs),
    // Unlike onError, this does not compare navigation counts: a finished import is reported and
    // closes the sheet even if the person has moved to another page.
    onSuccess({ mediaId }, { video }) {
      onImported({ mediaId, name: video.title })
      close()
    },
    onError(error, { request, video, navigationCount }) {
      // The error shows that the stored connections are out of date. They are refreshed before the
      // check for late answers, because that holds true wherever the person is by now.
      if (error instanceof SocialImportError && error.code === 'SOCIAL_NETWORK_DISCONNECTED')
        void connections.refresh()
      if (navigationCount !== history.navigationCount()) return
      // No page for the error means a toast. A page of the kind already shown replaces it, so that
      // repeated failures do not pile up copies to go back through.
      const next = importErrorToPage(error, request, video)
      if (!next) showFailure(error)
      else if (next.page === history.step.page) history.replace(next)
      else history.go(next)
    },
  })

  const importVideo = (request: ImportRequest, video: ImportVideo) =>
    mutate({ request, video, navigationCount: history.navigationCount() })

  return {
    ...connections,
    history,
    step: resolveConnectStep(history.step, connections.isConnected),
    close,
    isImporting,
    importVideo,
    pick(network: VideoLinkSource, picked: ChannelVideo): void {
      const video = importVideoOf(network, picked)
      // Nothing is imported from the network in this case; the person is asked for the original
      // file instead.
      if (network === 'youtube') return history.go({ page: 'original-file', video })
      const kind = picked.kind === 'video' ? undefined : picked.kind
      const request: ImportRequest = { source: 'video', network, videoId: picked.id, kind }
      // A clip is imported whole whatever its length. Other videos are up to and including
      // 7,200,000 ms, while one of three hours opens the range page. The null there sets no
      // maximum, so all of the video can still be chosen.
      if (kind === 'clip' || picked.durationMs <= FULL_IMPORT_LIMIT_MS) importVideo(request, video)
      else history.go({ page: 'range', request, video, maxDurationMs: null })
    },
    openNetwork: (network: VideoLinkSource) =>
      history.go(
        connections.isConnected(network)
          ? { page: 'picker', network }
          : { page: 'connect', network, isRefusal: false },
      ),
    // Replaces the current page, so going back from the picker does not lead to it. The refresh is
    // not awaited, and the picker opens without its result.
    showPicker(network: VideoLinkSource): void {
      void connections.refresh()
      history.replace({ page: 'picker', network })
    },
    importLink(text: string): void {
      // Has to come before importVideo. It clears an earlier "unsupported" and raises the
      // navigation count, which importVideo then records; in the reverse order the import's own
      // failure would look late and be dropped.
      history.replace({ page: 'link', isUnsupported: false })
      importVideo(
        { source: 'url', url: text.trim() },
        { ...EMPTY_IMPORT_VIDEO, youtubeId: youtubeIdOfLink(text) },
      )
    },
  }
}

/** After a refusal the connection that still looks good is the one that was refused. */
function resolveConnectStep(
  step: ImportStep,
  isConnected: (network: VideoLinkSource) => boolean,
): ImportStep {
  // Worked out on each render instead of navigating, so a connect page turns into the picker as
  // soon as the connection is seen. The history itself still holds the connect step.
  const isDone = step.page === 'connect' && !step.isRefusal && isConnected(step.network)
  return isDone ? { page: 'picker', network: step.network } : step
}
