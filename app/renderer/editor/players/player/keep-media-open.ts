import type { MediaReference } from '@kavrix/editor-document'
import type { MediaOpenError, ProjectMedia } from '@kavrix/engine'
import type { openProjectMedia } from '@kavrix/engine/session'

import { toError } from '../../../foundation/error-reporting/index.ts'
import { mediaUrlMinRefreshMs, type MediaUrlResolver } from '../../media-resolution/index.ts'

/** A longer delay overflows the timer, which then fires at once. */
const LONGEST_DELAY_MS = 2 ** 31 - 1

export type MediaOutcome = { opened?: ProjectMedia; failure?: string }

type MediaKeeping = {
  references: readonly MediaReference[]
  resolver: MediaUrlResolver
  openMedia: typeof openProjectMedia
  onFailures: (failures: readonly MediaOpenError[]) => void
  onOutcome: (outcome: MediaOutcome) => void
}

/** A medium that does not open again is still as open as it was. */
function renewedMedia(before: ProjectMedia | undefined, renewed: ProjectMedia): ProjectMedia {
  if (!before) return renewed
  const media = new Map([...before.media, ...renewed.media])
  const missing = [...renewed.missingMedia].filter(([id]) => !media.has(id))
  return { ...renewed, media, missingMedia: new Map(missing) }
}

/**
 * Opens the media, and again whenever their URLs must be renewed, until the result is called. Only
 * the first opening can fail: later ones are tried again, while what is open plays on.
 */
export function keepMediaOpen(keeping: MediaKeeping): () => void {
  const { references, resolver, openMedia, onFailures, onOutcome } = keeping
  const replaced = new AbortController()
  const { signal } = replaced
  let timer: ReturnType<typeof setTimeout> | undefined
  let opened: ProjectMedia | undefined

  const openLater = (delayMs: number): void => {
    timer = setTimeout(open, Math.min(delayMs, LONGEST_DELAY_MS))
  }

  async function open(): Promise<void> {
    try {
      const { resolve, refreshAt } = await resolver.resolveReferences(references)
      const renewed = await openMedia(references, resolve, { signal })
      signal.throwIfAborted()
      onFailures(renewed.errors)
      opened = renewedMedia(opened, renewed)
      onOutcome({ opened })
      if (renewed.errors.some(({ retryable }) => retryable)) openLater(mediaUrlMinRefreshMs)
      else if (refreshAt !== undefined) openLater(refreshAt - Date.now())
    } catch (error) {
      if (signal.aborted) return
      if (opened) openLater(mediaUrlMinRefreshMs)
      else onOutcome({ failure: toError(error).message })
    }
  }

  void open()
  return () => {
    replaced.abort()
    clearTimeout(timer)
  }
}
