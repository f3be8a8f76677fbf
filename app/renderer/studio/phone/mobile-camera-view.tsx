/*
 * Shows the live picture across the whole screen and turns touches on it into camera commands.
 * Pointer events go to one gesture tracker, which answers whether a press completes a double tap
 * and which zoom a pinch asks for. The recorder carries both out, and the zoom it then reports
 * comes back through `rec` as the starting point for later gestures.
 */
import { VideoOffIcon } from 'lucide-react'
import { type PointerEvent, type Ref, useState } from 'react'

import { cn, Spinner } from '../../design-system/index.ts'
import { createCameraGestures } from './camera-gestures.ts'
import type { MobileRecording } from './use-mobile-recorder.ts'

type MobileCameraViewProps = { rec: MobileRecording; videoRef: Ref<HTMLVideoElement> }

export function MobileCameraView({ rec, videoRef }: MobileCameraViewProps) {
  // The factory is passed uncalled, so the tracker with its remembered touches outlives the
  // re-renders that a zoom step causes.
  const [gestures] = useState(createCameraGestures)
  const lift = (event: PointerEvent) => gestures.lift(event, rec.cameraZoom)
  return (
    <div
      className="absolute inset-0 grid touch-none place-items-center"
      onPointerDown={(event) => {
        // Keeps the moves and the lift of this pointer coming here even after it has left the
        // element.
        event.currentTarget.setPointerCapture(event.pointerId)
        if (gestures.press(event, rec.cameraZoom)) rec.recorder?.flipCameraFacing()
      }}
      onPointerMove={(event) => {
        const zoom = gestures.move(event)
        if (zoom !== undefined) rec.recorder?.setCameraZoom(zoom)
      }}
      onPointerUp={lift}
      onPointerCancel={lift}
    >
      <video
        ref={videoRef}
        muted
        playsInline
        className={cn(
          'absolute inset-0 size-full object-cover',
          rec.cameraFacing === 'user' && '-scale-x-100',
        )}
      />
      {!rec.streamsReady &&
        (rec.isPaused ? (
          <VideoOffIcon aria-hidden className="size-12 stroke-1 text-white/50" />
        ) : (
          <Spinner size="lg" intent="white" />
        ))}
      {rec.isPaused && <div className="absolute inset-0 bg-black/35" />}
    </div>
  )
}
