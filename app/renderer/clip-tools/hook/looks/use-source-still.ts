import { useEffect, useState } from 'react'

import { domainLogger } from '../../../foundation/api/index.ts'
import type { LayoutFrame } from '../../layouts/index.ts'

/** The source's picture at a time; null while it loads, and when it cannot be read. */
export function useSourceStill(url: string | null, sourceSecs: number): LayoutFrame | null {
  const [still, setStill] = useState<{ url: string; sourceSecs: number; frame: LayoutFrame }>()

  useEffect(() => {
    if (!url) return undefined
    const video = document.createElement('video')
    function release(): void {
      video.onloadeddata = video.onseeked = video.onerror = null
      video.removeAttribute('src')
      video.load()
    }
    video.onloadeddata = () => (video.currentTime = sourceSecs)
    video.onseeked = () => {
      const size = { width: video.videoWidth, height: video.videoHeight }
      const image = Object.assign(document.createElement('canvas'), size)
      image.getContext('2d')?.drawImage(video, 0, 0)
      if (size.width > 0) setStill({ url, sourceSecs, frame: { image, ...size } })
      release()
    }
    video.onerror = () => {
      // Without the query: it holds the address's signature.
      const error = new Error(`The source frame could not be read: ${url.split('?')[0]}`)
      domainLogger.error('Could not read a still for the previews', error)
      release()
    }
    Object.assign(video, { crossOrigin: 'anonymous', muted: true, preload: 'auto', src: url })
    return release
  }, [url, sourceSecs])

  return still?.url === url && still.sourceSecs === sourceSecs ? still.frame : null
}
