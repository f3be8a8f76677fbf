/*
 * Shares the screen through one held stream, which is let go on stop, on unmount, or when the
 * share ends from outside, as by the browser's own stop button.
 */
import { useCallback, useEffect, useState } from 'react'

import { requestDisplayCapture } from './display-capture.ts'
import { createHeldStream } from './held-stream.ts'

export function useScreenShare() {
  const [stream, setStream] = useState<MediaStream>()
  const [held] = useState(() => createHeldStream(setStream))
  const [isSupported] = useState(() => navigator.mediaDevices?.getDisplayMedia !== undefined)
  useEffect(() => held.release, [held])

  const start = useCallback(async (): Promise<void> => {
    const share = async () => {
      const shared = await requestDisplayCapture({ frameRate: 30 })
      shared.getVideoTracks()[0]?.addEventListener('ended', () => {
        // The end of a share that is not the held one must leave the held one running.
        if (held.get() === shared) held.release()
      })
      return shared
    }
    // A cancelled picker is no failure.
    await held.acquire(share).catch(() => {})
  }, [held])

  return { stream, isSupported, start, stop: held.release }
}
