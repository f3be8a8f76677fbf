import { useEffect, useEffectEvent, useState } from 'react'

import type { ResultOrientation } from '../../../features/collection-results/index.ts'

/** Read from each video's metadata; one that cannot be read counts as horizontal. */
export function useVideoOrientations(urls: readonly string[]) {
  const [known, setKnown] = useState<ReadonlyMap<string, ResultOrientation>>(new Map())
  const unknownUrls = useEffectEvent((listKey: string) =>
    (JSON.parse(listKey) as string[]).filter((url) => !known.has(url)),
  )
  const listKey = JSON.stringify(urls)

  useEffect(() => {
    const stops = unknownUrls(listKey).map((url) =>
      probe(url, (orientation) => setKnown((before) => new Map(before).set(url, orientation))),
    )
    return () => stops.forEach((stop) => stop())
  }, [listKey])
  return known
}

function probe(url: string, onFound: (orientation: ResultOrientation) => void): () => void {
  const video = Object.assign(document.createElement('video'), { muted: true, preload: 'metadata' })
  function stop(): void {
    video.onloadedmetadata = video.onerror = null
    video.removeAttribute('src')
    video.load()
  }
  video.onloadedmetadata = video.onerror = () => {
    onFound(video.videoHeight > video.videoWidth ? 'vertical' : 'horizontal')
    stop()
  }
  video.src = url
  return stop
}
