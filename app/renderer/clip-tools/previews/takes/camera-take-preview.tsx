/*
 * Shows a camera take as a still, silent video, cut to the shape and corner radius of the camera's
 * look.
 */
import { cameraCornerRadius, cameraShapeAspects } from '../../../features/capture/camera/index.ts'

const MAX_WIDTH = 240
const MAX_HEIGHT = 132

type CameraLook = Parameters<typeof cameraCornerRadius>[2]

const DEFAULT_LOOK: CameraLook = { cameraShape: 'landscape', cameraRadius: 6 }

export function CameraTakePreview({
  url,
  camera = DEFAULT_LOOK,
}: {
  url: string
  camera?: CameraLook
}) {
  const aspect = cameraShapeAspects[camera.cameraShape]
  // The largest size of this aspect within both limits: an aspect of 2 gives 240 by 120, a square
  // 132 by 132.
  const width = Math.min(MAX_WIDTH, MAX_HEIGHT * aspect)
  const height = width / aspect
  // The time fragment asks for a frame just after the start, so a picture shows without playing.
  return (
    <video
      aria-hidden
      muted
      playsInline
      preload="metadata"
      src={`${url}#t=0.1`}
      className="bg-black object-cover"
      style={{ width, height, borderRadius: cameraCornerRadius(width, height, camera) }}
    />
  )
}
