/*
 * Draws the picture of a take from live streams: the shared screen, if there is one, and the
 * camera in the place its layout gives it. While the camera fills the frame, an oval and a box
 * around the detected face serve as guides. Both videos receive their stream through one effect;
 * the camera's element is held by the session's `videoRef`, so the session can reach it too.
 */
import { type ReactNode, type RefObject, useEffect, useRef } from 'react'

import { cn } from '../../../design-system/index.ts'
import { useLive } from '../../../foundation/live-value/index.ts'
import { portraitCrop, type ProposalRecorder, toCropBox } from '../../capture/index.ts'

type CameraPreviewProps = { session: ProposalRecorder; className?: string; children?: ReactNode }

/**
 * Shares of the frame. The bubble is centred, as 29% + 42% leaves another 29% on the right.
 */
const CAMERA_AREAS = {
  camera: 'inset-0',
  split: 'inset-x-0 bottom-0 h-1/2',
  bubble: 'bottom-[6%] left-[29%] aspect-square w-[42%] rounded-full ring-2 ring-white',
}

const percent = (fraction: number) => `${fraction * 100}%`

function useShownStream(videoRef: RefObject<HTMLVideoElement | null>, stream?: MediaStream): void {
  useEffect(() => {
    // Null takes the last stream off the element once there is none to show.
    if (videoRef.current) videoRef.current.srcObject = stream ?? null
  }, [videoRef, stream])
}

/** The picture that a take will hold, with the overlays that are its children. */
export function CameraPreview({ session, className, children }: CameraPreviewProps) {
  const { camera, screen, videoRef } = session
  // The other layouts leave room for a screen, which would stay empty without its stream.
  const layout = screen.stream ? session.layout : 'camera'
  useShownStream(videoRef, camera.stream)
  return (
    <div className={cn('relative isolate overflow-hidden bg-black text-white', className)}>
      {layout !== 'camera' && <ScreenVideo stream={screen.stream} isHalf={layout === 'split'} />}
      <div className={cn('absolute overflow-hidden', CAMERA_AREAS[layout])}>
        <video
          ref={videoRef}
          muted
          autoPlay
          playsInline
          disablePictureInPicture
          aria-hidden
          className={cn(
            'pointer-events-none size-full object-cover',
            camera.facing === 'user' && '-scale-x-100',
          )}
        />
      </div>
      {layout === 'camera' && session.isCameraReady && (
        // The guides belong to the recorded 9:16 picture, also where the frame has another shape.
        <div className="pointer-events-none absolute inset-y-0 left-1/2 aspect-9/16 -translate-x-1/2">
          <div className="absolute top-[20%] left-[27%] h-[26%] w-[46%] rounded-[50%] border-2 border-dashed border-white/60 ring-1 ring-black/15" />
          <FaceBox session={session} />
        </div>
      )}
      {children}
    </div>
  )
}

/**
 * Fits the whole screen in without cropping it; in a split layout it takes the upper half, since
 * the camera has the lower.
 */
function ScreenVideo({ stream, isHalf }: { stream?: MediaStream; isHalf: boolean }) {
  const video = useRef<HTMLVideoElement>(null)
  useShownStream(video, stream)
  return (
    <video
      ref={video}
      muted
      autoPlay
      playsInline
      disablePictureInPicture
      aria-hidden
      className={cn(
        'pointer-events-none absolute top-0 w-full object-contain',
        isHalf ? 'h-1/2' : 'h-full',
      )}
    />
  )
}

function FaceBox({ session: { camera, coach } }: { session: ProposalRecorder }) {
  // Subscribed to in this small component, so that a moving face does not render the videos anew.
  const face = useLive(coach.mainFace)
  if (!face) return null
  const frame = camera.stream?.getVideoTracks()[0]?.getSettings()
  // The guides stand in a 9:16 box, so the face is converted to the portrait crop first. The
  // user-facing picture is mirrored, so its left edge is counted from the other side: x 0.2 with
  // width 0.3 becomes 1 - 0.2 - 0.3 = 0.5.
  const { x, y, width, height } = toCropBox(face, portraitCrop(frame?.width, frame?.height))
  const isGood = coach.checks.some(({ id, isOk }) => id === 'framing' && isOk)
  return (
    <div
      className={cn(
        'absolute rounded-panel border-2 transition-all duration-150',
        isGood ? 'border-success' : 'border-alert',
      )}
      style={{
        top: percent(y),
        left: percent(camera.facing === 'user' ? 1 - x - width : x),
        width: percent(width),
        height: percent(height),
      }}
    />
  )
}
