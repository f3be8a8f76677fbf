/*
 * Shows a camera stream in a muted video element that plays by itself; the mirroring is a style,
 * so the stream itself stays as it was.
 */
import { type CSSProperties, useEffect, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'

type CameraVideoProps = {
  stream: MediaStream | undefined
  /** Without one the picture is decoration. */
  label?: string
  className?: string
  style?: CSSProperties
}

/** The live camera as a mirror shows it. */
export function CameraVideo({ stream, label, className, style }: CameraVideoProps) {
  const video = useRef<HTMLVideoElement>(null)
  useEffect(() => {
    // A stream is an object and can only be set as a property of the element. Null lets go of the
    // former one.
    if (video.current) video.current.srcObject = stream ?? null
  }, [stream])
  return (
    <video
      ref={video}
      muted
      autoPlay
      playsInline
      disablePictureInPicture
      aria-label={label}
      aria-hidden={!label}
      className={cn('size-full max-w-none -scale-x-100 object-cover', className)}
      style={style}
    />
  )
}
