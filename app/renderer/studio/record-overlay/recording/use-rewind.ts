import { type ReactNode, useEffect, useRef, useState } from 'react'

import { readBlobDuration } from '../../../features/capture/index.ts'

export type RewindClip = {
  mediaUrl: string
  mediaType: 'video'
  duration: number
  mediaDuration: number
  trimStart: number
  thumbnailUrl: string
}

/** The seconds of a segment that are to be kept. The file itself is not cut. */
export type RewindTrim = { trimStart: number; duration: number; thumbnailUrl: string }

export type TrimModalProps = {
  clip: RewindClip
  onClose: () => void
  onSave: (trimStart: number, duration: number, thumbnailUrl: string) => void
}

export type RenderTrimModal = (props: TrimModalProps) => ReactNode

/** The held segment as a clip for the trim dialog, with an address that lives as long as that. */
export function useRewindClip(segment: Blob | undefined, fallbackSeconds: number) {
  const [asked, setAsked] = useState<Blob>()
  const [clip, setClip] = useState<RewindClip>()
  const fallback = useRef(fallbackSeconds)
  // A segment that was handed on or deleted meanwhile can no longer be trimmed.
  const shown = asked === segment ? asked : undefined

  useEffect(() => {
    if (!shown) return
    let isWanted = true
    const mediaUrl = URL.createObjectURL(shown)
    void readBlobDuration(shown, fallback.current).then((duration) => {
      if (!isWanted) return
      setClip({
        mediaUrl,
        mediaType: 'video',
        duration,
        mediaDuration: duration,
        trimStart: 0,
        thumbnailUrl: '',
      })
    })
    return () => {
      isWanted = false
      setClip(undefined)
      URL.revokeObjectURL(mediaUrl)
    }
  }, [shown])

  return {
    clip,
    open(): void {
      fallback.current = fallbackSeconds
      setAsked(segment)
    },
    close: () => setAsked(undefined),
  }
}
