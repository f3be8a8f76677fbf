/*
 * Shows the recorder's live canvas at the largest size that fits, with countdown, placeholder and
 * selection frame laid over it. Pointer events on the interaction layer go to the recorder, which
 * answers with a new selected rectangle; the frame is then drawn from that.
 */
import { MonitorIcon, VideoIcon, VideoOffIcon } from 'lucide-react'
import { useCallback } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../../design-system/index.ts'
import { type PixelRect, type Size, toRelativeRect } from '../geometry/index.ts'
import { useRecordingContext } from '../recording/index.ts'

// Always of the canvas's own shape, so that the stage shows all that is recorded.
const STAGE_BOXES = {
  landscape: 'aspect-video w-[min(850px,100cqw,100cqh*16/9)]',
  portrait: 'aspect-9/16 h-[min(520px,100cqh)]',
}

const HANDLES = [
  '-top-1.75 -left-1.75',
  '-top-1.75 -right-1.75',
  '-bottom-1.75 -left-1.75',
  '-right-1.75 -bottom-1.75',
]

export function RecorderStage() {
  const { rec, orientation } = useRecordingContext()
  const { canvas } = rec
  // Puts the engine's own canvas element into the box, since React didn't create it. The callback
  // stays the same until the canvas changes; otherwise React would detach and attach the ref on
  // each render. A new engine's canvas replaces the old one.
  const showCanvas = useCallback(
    (box: HTMLElement | null) => box?.replaceChildren(canvas),
    [canvas],
  )
  // A press on the free space around the picture clears the selection. The canvas stays mounted
  // but invisible until the streams are ready. Keying the countdown by its number makes a new
  // element for each step, so the animation plays again.
  return (
    <div
      className="grid size-full place-items-center p-6 [container-type:size]"
      onPointerDown={rec.deselectOverlay}
    >
      <div className={cn('relative', STAGE_BOXES[orientation])}>
        <div
          className={cn(
            'absolute inset-0 overflow-clip rounded-extra-large bg-black text-white transition-shadow',
            rec.phase === 'recording'
              ? 'shadow-[0_0_32px] ring-[2.5px] shadow-recording/35 ring-recording'
              : 'ring-1 ring-outline',
          )}
        >
          <div
            ref={showCanvas}
            className={cn('size-full *:size-full', !rec.streamsReady && 'invisible')}
          />
          {!rec.streamsReady && <StagePlaceholder />}
          {rec.countdown && (
            <div
              aria-live="assertive"
              className="absolute inset-0 grid place-items-center bg-black/70 text-[96px] font-extrabold backdrop-blur-xs"
            >
              <span key={rec.countdown} className="motion-safe:animate-count-pop">
                {rec.countdown}
              </span>
            </div>
          )}
        </div>
        {rec.selectedOverlayPx && (
          <CameraOverlayFrame canvas={canvas} rect={rec.selectedOverlayPx} />
        )}
        {/* Reaches past the picture, so that a corner on its edge can be taken. */}
        {rec.streamsReady && (
          <div
            data-overlay-interaction=""
            className="absolute -inset-4 touch-none"
            onPointerDown={(event) => {
              // Without this the press would bubble to the outer box, which would at once clear
              // the selection just made.
              event.stopPropagation()
              rec.onPointerDown(event)
            }}
            onPointerMove={rec.onPointerMove}
            onPointerUp={rec.onPointerUp}
            onPointerCancel={rec.onPointerUp}
          />
        )}
      </div>
    </div>
  )
}

/**
 * Shows a plain icon while there is no camera issue, and otherwise the reason with a button that
 * tries to open the streams again.
 */
function StagePlaceholder() {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const { rec, mode } = useRecordingContext()
  if (!rec.cameraIssue) {
    const ModeIcon = mode === 'camera' ? VideoIcon : MonitorIcon
    return <ModeIcon className="absolute inset-0 m-auto size-16 stroke-1 text-white/35" />
  }
  return (
    <div
      role="alert"
      className="absolute inset-0 flex flex-col items-center justify-center gap-4 p-6 text-center"
    >
      <VideoOffIcon className="size-12 stroke-1 text-white/50" />
      <p className="max-w-sm text-body-2 text-balance text-white/85">
        {t(`camera_issue.${rec.cameraIssue}`)}
      </p>
      <Button size="sm" onClick={() => void rec.startStreams()}>
        {t('camera_issue.retry')}
      </Button>
    </div>
  )
}

/**
 * Places the frame in percentages of the canvas, so it follows the stage at whatever size it's
 * shown without measuring.
 */
function CameraOverlayFrame({ canvas, rect }: { canvas: Size; rect: PixelRect }) {
  const { relX, relY, relW, relH } = toRelativeRect(rect, canvas)
  // Gives round corners of 2% of the shorter side. CSS takes the two radii as shares of width and
  // height, so each is divided by its own side: 400 by 300 gives 600, then 1.5% and 2%, which are
  // both 6 pixels.
  const rounding = Math.min(rect.wPx, rect.hPx) * 2
  return (
    <div
      data-overlay-frame=""
      className="pointer-events-none absolute border-2 border-selected-source"
      style={{
        left: `${relX * 100}%`,
        top: `${relY * 100}%`,
        width: `${relW * 100}%`,
        height: `${relH * 100}%`,
        borderRadius: `${rounding / rect.wPx}% / ${rounding / rect.hPx}%`,
      }}
    >
      {HANDLES.map((corner) => (
        <span
          key={corner}
          className={cn(
            'absolute size-3 rounded-full border-2 border-selected-source bg-white',
            corner,
          )}
        />
      ))}
    </div>
  )
}
