/*
 * Keeps the last signed URL handed out for each medium and opens a medium anew when that URL
 * changes. Look-ups fill the map as they are made, media that failed are entered without a URL,
 * and a renewal compares fresh resolutions with the entries. A timer loop runs these renewals, and
 * callers can ask for one at once; they run one after another until the signal aborts.
 */
import type { MediaReference } from '@kavrix/editor-document'
import type { MediaResolution, ProjectMedia } from '@kavrix/engine'
import { openProjectMedia } from '@kavrix/engine/session'

import {
  type MediaResolver,
  mediaStoragePath,
  mediaUrlMinRefreshMs,
} from '../media-resolution/index.ts'

type RenewedMedia = Pick<ProjectMedia, 'media' | 'errors'>

type SignedMediaResolver = {
  resolve: MediaResolver
  /** Has the next renewal open a medium that did not, wherever it is then. */
  retryLater: (mediaId: string) => void
  /** Opens anew those media whose signed URL has changed. */
  renew: (references: readonly MediaReference[], signal: AbortSignal) => Promise<RenewedMedia>
}

/**
 * Takes a URL from any source, so a medium that did not open may come back as a local file too.
 */
const urlOf = (resolution: MediaResolution): string | undefined =>
  resolution.missing === undefined ? resolution.url : undefined

/** The version of a signed URL begins with its storage path; that of a local file is its hash. */
function signedUrlOf(reference: MediaReference, resolution: MediaResolution): string | undefined {
  const path = mediaStoragePath(reference)
  if (path === undefined || resolution.missing !== undefined) return undefined
  return resolution.version?.startsWith(path) ? resolution.url : undefined
}

export function createSignedMediaResolver(resolver: MediaResolver): SignedMediaResolver {
  /** Nothing for a medium that did not open. */
  const handedOut = new Map<string, string | undefined>()

  return {
    async resolve(references, options) {
      const lookUp = await resolver(references, options)
      return (reference) => {
        const resolution = lookUp(reference)
        const url = signedUrlOf(reference, resolution)
        // Media without a signed URL get no entry here, and a renewal therefore leaves them alone.
        if (url) handedOut.set(reference.id, url)
        return resolution
      }
    },
    // The key with an undefined value is what marks the medium: it passes the has() check in
    // renew, yet has no earlier URL to compare.
    retryLater: (mediaId) => void handedOut.set(mediaId, undefined),
    async renew(references, signal) {
      const known = references.filter(({ id }) => handedOut.has(id))
      const lookUp = await resolver(known, { signal })
      const changes = known.flatMap((reference) => {
        const before = handedOut.get(reference.id)
        const resolution = lookUp(reference)
        // A medium that had a signed URL is compared with a signed one only, so a switch to a
        // local file does not open it again. One that never opened accepts whatever URL is found.
        const url = before ? signedUrlOf(reference, resolution) : urlOf(resolution)
        return url && url !== before ? [{ reference, url }] : []
      })
      const changed = changes.map(({ reference }) => reference)
      const { media, errors } = await openProjectMedia(changed, lookUp, { signal })
      for (const { reference, url } of changes) {
        // Recorded only for media that opened. One that failed keeps its old entry, still differs
        // next time and is tried again.
        if (media.has(reference.id)) handedOut.set(reference.id, url)
      }
      return { media, errors }
    },
  }
}

type MediaRenewal = {
  renewal: Pick<SignedMediaResolver, 'renew'>
  openedMedia: () => readonly MediaReference[]
  onRenewed: (renewed: RenewedMedia) => void
  onFailure: (error: unknown) => void
  signal: AbortSignal
}

/** What it returns renews at once. */
export function startMediaRenewal(options: MediaRenewal): () => Promise<void> {
  const { renewal, openedMedia, onRenewed, onFailure, signal } = options
  let timer = setTimeout(renew, mediaUrlMinRefreshMs)
  // The tail of the queue: a renewal asked for while another runs starts after it, so two never
  // write the map at the same time.
  let last = Promise.resolve()
  signal.addEventListener('abort', () => clearTimeout(timer), { once: true })

  async function renewNext(): Promise<void> {
    try {
      const renewed = await renewal.renew(openedMedia(), signal)
      if (!signal.aborted) onRenewed(renewed)
    } catch (error) {
      if (!signal.aborted) onFailure(error)
    }
    // A renewal on request leaves the earlier timer pending. Clearing it keeps a single timer,
    // counted from the end of the latest renewal.
    clearTimeout(timer)
    if (!signal.aborted) timer = setTimeout(renew, mediaUrlMinRefreshMs)
  }

  function renew(): Promise<void> {
    last = last.then(renewNext)
    return last
  }
  return renew
}
