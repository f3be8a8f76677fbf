/*
 * Gives each media reference a URL to load, asking the session for those that are local or in
 * media storage and using the source URL for the others. An effect asks for the whole list, stores
 * the answer by id and repeats this on a timer until the list changes or the caller unmounts.
 */
import type { MediaReference } from '@kavrix/editor-document'
import { isPreviewInterruption } from '@kavrix/engine/playback'
import { useCallback, useEffect, useEffectEvent, useState } from 'react'

import { mediaStoragePath, mediaUrlMinRefreshMs } from '../media-resolution/index.ts'
import type { NativeEditorSession } from '../session/index.ts'

const unsignedUrlOf = ({ source }: MediaReference) =>
  source.type === 'local' ? undefined : source.url

/** Stored media must be signed, and only the session knows where a local file can be read. */
const needsSession = (reference: MediaReference) =>
  reference.source.type === 'local' || mediaStoragePath(reference) !== undefined

/** URLs that a media element can load, renewed for as long as the list is shown. */
export function usePlayableUrls(
  session: NativeEditorSession | undefined,
  references: readonly MediaReference[],
): (reference: MediaReference) => string | undefined {
  const [urls, setUrls] = useState<ReadonlyMap<string, string>>(new Map())
  const asked = references.filter(needsSession)
  // Stands for the content of the list, since the array is new on each render. A local file `a`
  // gives 'a ' and a list that needs no session gives '', which asks for nothing.
  const key = asked.map((media) => `${media.id} ${unsignedUrlOf(media) ?? ''}`).join('\n')
  // Lets a renewal read the latest list without making the array a dependency of the effect.
  const newestList = useEffectEvent(() => asked)

  useEffect(() => {
    if (!session || key === '') return
    let isStopped = false
    let timer: ReturnType<typeof setTimeout> | undefined
    const renew = async () => {
      try {
        const answer = await session.playableUrlsOf(newestList())
        if (!isStopped) setUrls((held) => merged(held, answer))
      } catch (error) {
        if (!isStopped && !isPreviewInterruption(error)) {
          console.error('[native editor media] signing media urls failed', error)
        }
      }
      // Set only after the answer or the failure, so the requests of one run never overlap and a
      // failed one is tried again.
      if (!isStopped) timer = setTimeout(renew, mediaUrlMinRefreshMs)
    }
    void renew()
    return () => {
      isStopped = true
      clearTimeout(timer)
    }
  }, [session, key])

  // Returns undefined for media that needs the session until its URL has arrived.
  return useCallback(
    (reference) => (needsSession(reference) ? urls.get(reference.id) : unsignedUrlOf(reference)),
    [urls],
  )
}

function merged(held: ReadonlyMap<string, string>, answer: ReadonlyMap<string, string>) {
  // Returning the held map itself makes React skip the update when nothing is new. Otherwise new
  // URLs replace old ones, and ids missing from the answer keep theirs.
  const isKnown = [...answer].every(([id, url]) => held.get(id) === url)
  return isKnown ? held : new Map([...held, ...answer])
}
