/*
 * Runs imports of links and keeps what a screen needs to show about them: whether any is running,
 * and which page answers the last refusal. `importLink` starts a mutation, whose handlers report
 * success to the host and turn a failure into a sheet page or a toast. The count of running
 * imports goes up before the mutation starts and down when it settles.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'

import { useDomain } from '../../../foundation/api/index.ts'
import { youtubeIdOfLink } from '../links/index.ts'
import { useImportFailureToast } from './import-failure.ts'
import { importSocialVideo } from './import-social-video.ts'
import { EMPTY_IMPORT_VIDEO, importErrorToPage, type ImportStep } from './import-step.ts'

export type OnImported = (media: { mediaId: string; name: string | null }) => void

export type ServerImport = {
  projectId?: string
  onImported: OnImported
  isImporting: boolean
  /**
   * `onSettled` gets null after a success and the error after a failure, in both cases after the
   * handlers above it have run.
   */
  importLink: (url: string, title: string | null, onSettled?: (error: Error | null) => void) => void
  /** The page of the import sheet that resolves the last refusal. */
  refusalStep: ImportStep | null
  closeRefusal: () => void
}

/**
 * Travels with the mutation as its variables, so overlapping imports each keep their own title and
 * callback.
 */
type LinkImport = {
  url: string
  title: string | null
  onSettled?: (error: Error | null) => void
}

/** Imports of pasted links. Several may run at once, and each reports even after its screen is gone. */
export function useServerImport({
  projectId,
  onImported,
}: Pick<ServerImport, 'projectId' | 'onImported'>): ServerImport {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const showFailure = useImportFailureToast()
  // A count, not a flag: with two imports under way, the end of the first leaves 1, and
  // `isImporting` stays true.
  const [running, setRunning] = useState(0)
  const [refusalStep, setRefusalStep] = useState<ImportStep | null>(null)
  const isShown = useRef(false)
  useEffect(() => {
    // Set in the effect and not only as a first value, because React's strict mode runs the
    // cleanup and the effect once more after mounting, and the ref would otherwise stay false.
    isShown.current = true
    return () => void (isShown.current = false)
  }, [])

  // The handlers are given to `useMutation` and not to `mutate`, whose callbacks are skipped once
  // the component has unmounted or a newer call has taken over.
  const { mutate } = useMutation({
    mutationFn: ({ url }: LinkImport) =>
      importSocialVideo(domain, cache, { source: 'url', url }, projectId),
    onSuccess: ({ mediaId }, { title }) => onImported({ mediaId, name: title }),
    onError(error, { url, title }) {
      const video = { ...EMPTY_IMPORT_VIDEO, title, youtubeId: youtubeIdOfLink(url) }
      const step = importErrorToPage(error, { source: 'url', url }, video)
      // A page set on an unmounted screen would not be seen, so there even a refusal with a page
      // becomes a toast. On a mounted screen a later refusal replaces an earlier one.
      if (step && isShown.current) setRefusalStep(step)
      else showFailure(error)
    },
    onSettled(_started, error, { onSettled }) {
      // The updater form matters, since imports may settle between two renders.
      setRunning((count) => count - 1)
      onSettled?.(error)
    },
  })

  return {
    projectId,
    onImported,
    refusalStep,
    isImporting: running > 0,
    closeRefusal: () => setRefusalStep(null),
    importLink(url, title, onSettled) {
      setRunning((count) => count + 1)
      mutate({ url: url.trim(), title, onSettled })
    },
  }
}
