/*
 * Draws the live camera over the stage and lets the user move it or resize it by its corners. The
 * rect comes from the stored frame, scaled to the stage, except during a drag, when a local one
 * takes over. Only the end of a drag writes to the settings, so moving the pointer does not touch
 * the store or storage.
 */
import { type PointerEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import {
  CAMERA_CORNERS,
  type CameraCorner,
  cameraCornerRadius,
  cameraFrameOf,
  type CameraRect,
  cameraRectOf,
  cameraShapeAspects,
  CameraVideo,
  resizeCameraRect,
} from '../../../features/capture/index.ts'
import { usePointerDrag } from '../../canvas/interaction/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../session/index.ts'

const HANDLES: Record<CameraCorner, string> = {
  'top-left': '-top-1.5 -left-1.5 cursor-nwse-resize',
  'top-right': '-top-1.5 -right-1.5 cursor-nesw-resize',
  'bottom-left': '-bottom-1.5 -left-1.5 cursor-nesw-resize',
  'bottom-right': '-right-1.5 -bottom-1.5 cursor-nwse-resize',
}

type CameraPreviewProps = {
  session: VoiceOverSession
  stream: MediaStream
  /** Of the stage. */
  width: number
  height: number
}

export function VoiceOverCameraPreview({ session, stream, width, height }: CameraPreviewProps) {
  const { t } = useTranslation('editor')
  const settings = useVoiceOverState(session, (state) => state.settings)
  const [dragged, setDragged] = useState<CameraRect>()
  const startDrag = usePointerDrag()
  const aspect = cameraShapeAspects[settings.cameraShape]
  const rect = dragged ?? cameraRectOf(width, height, settings.cameraFrame, aspect)

  function press(event: PointerEvent, corner?: CameraCorner): void {
    if (event.button !== 0) return
    // The handles lie inside the frame, which listens for presses too. Without this, a corner
    // press would bubble up and also start a move.
    event.stopPropagation()
    const stage = event.currentTarget.closest('[data-voice-over-stage]')?.getBoundingClientRect()
    // The stage's box is what turns the pointer's window coordinates into stage ones, so there is
    // no going on without it.
    if (!stage) throw new Error('The camera preview is outside its stage')
    // rect stays as it was at the press, so the offsets are added to that start: from x 100,
    // offsets of 5 and then 12 give 105 and 112.
    let newest = rect
    startDrag(event, {
      onMove({ event: { clientX, clientY }, dx, dy }) {
        const [x, y] = [clientX - stage.left, clientY - stage.top]
        newest = corner
          ? resizeCameraRect(rect, corner, x, y, Math.min(width, height), aspect)
          : { ...rect, x: rect.x + dx, y: rect.y + dy }
        setDragged(newest)
      },
      onEnd() {
        // A press without a move leaves the same object, and nothing is saved.
        if (newest !== rect)
          session.updateSettings({ cameraFrame: cameraFrameOf(newest, width, height) })
        // Cleared after saving, so that the preview falls back to the new frame and not the old
        // one.
        setDragged(undefined)
      },
    })
  }

  // Used by both the video and the drag frame, so the two stay aligned. Only the video is clipped
  // at the stage's edge; the frame and its handles may reach past it.
  const box = {
    left: Math.round(rect.x),
    top: Math.round(rect.y),
    width: Math.round(rect.width),
    height: Math.round(rect.height),
  }
  const borderRadius = cameraCornerRadius(rect.width, rect.height, settings)
  return (
    <>
      <div className="absolute inset-0 overflow-clip">
        <CameraVideo stream={stream} className="absolute" style={{ ...box, borderRadius }} />
      </div>
      <div
        role="group"
        aria-label={t('voice_over_panel.camera.drag')}
        title={t('voice_over_panel.camera.drag')}
        className="pointer-events-auto absolute cursor-move touch-none outline-2 -outline-offset-1 outline-main"
        style={box}
        onPointerDown={(event) => press(event)}
      >
        {CAMERA_CORNERS.map((corner) => (
          <span
            key={corner}
            data-corner={corner}
            className={cn(
              'absolute z-1 size-3 rounded-full border-2 border-main bg-white',
              HANDLES[corner],
            )}
            onPointerDown={(event) => press(event, corner)}
          />
        ))}
      </div>
    </>
  )
}
