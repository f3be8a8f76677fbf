/*
 * Decides between the permission screen and the recorder, and lays out the recorder's controls
 * over the camera picture. The frame first asks whether access is already granted; if so the
 * recorder mounts at once, otherwise it waits until the user continues. Mounting the video is what
 * creates the recorder, and a camera error swaps the whole screen for the permission screen, whose
 * button starts a new attempt. The teleprompter takes the place of the top bar while it is open.
 */
import { PresentationIcon, SwitchCameraIcon, VideoIcon, XIcon } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, cn } from '../../design-system/index.ts'
import { hasCameraAndMicPermission } from '../../features/capture/index.ts'
import { BELOW_NOTCH, RecBadge, RoundButton } from './camera-parts.tsx'
import { MobileCameraView } from './mobile-camera-view.tsx'
import { MobileSceneBar } from './mobile-scene-bar.tsx'
import { MobileTeleprompter } from './mobile-teleprompter.tsx'
import {
  type MobileRecorderHost,
  type MobileRecording,
  useMobileRecorder,
} from './use-mobile-recorder.ts'

export function MobileRecorderFrame(host: MobileRecorderHost) {
  // Unknown until the platform has answered; 0 while the camera has not been asked for.
  const [attempt, setAttempt] = useState<number>()
  // The number is also the key of the recorder screen. Going from 1 to 2 therefore discards the
  // failed screen with its state and mounts a new one, whose recorder opens the camera again.
  const askAgain = () => setAttempt((attempt ?? 0) + 1)
  // Until the answer arrives `attempt` is undefined and neither screen is drawn, so a user who has
  // already granted access does not see the permission screen flash by.
  useEffect(() => {
    void hasCameraAndMicPermission().then((isGranted) => setAttempt(isGranted ? 1 : 0))
  }, [])
  return (
    <div className="relative size-full overflow-clip bg-black text-white select-none">
      {attempt === 0 && <MobilePermissionScreen onContinue={askAgain} onClose={host.onClose} />}
      {Boolean(attempt) && <MobileRecorderScreen key={attempt} host={host} onRetry={askAgain} />}
    </div>
  )
}

function MobileRecorderScreen({
  host,
  onRetry,
}: {
  host: MobileRecorderHost
  onRetry: () => void
}) {
  // The state setter serves as the ref callback: mounting the video causes a render that hands the
  // element to `useMobileRecorder`. A plain ref would change without a render, and no recorder
  // would be created.
  const [preview, videoRef] = useState<HTMLVideoElement | null>(null)
  const [isPrompterOpen, setPrompterOpen] = useState(false)
  const rec = useMobileRecorder(preview, host)
  // Returning here also unmounts the video, so `preview` becomes null and the hook disposes its
  // recorder. The error itself stays in the hook's state, which is why trying again needs the new
  // key from `onRetry`.
  if (rec.cameraError) {
    return (
      <MobilePermissionScreen error={rec.cameraError} onContinue={onRetry} onClose={host.onClose} />
    )
  }
  return (
    <>
      <MobileCameraView rec={rec} videoRef={videoRef} />
      {isPrompterOpen ? (
        <MobileTeleprompter
          rec={rec}
          text={host.prompterText}
          onTextChange={host.onPrompterTextChange}
          onClose={() => setPrompterOpen(false)}
        />
      ) : (
        <MobileTopBar
          rec={rec}
          onClose={host.onClose}
          onOpenPrompter={() => setPrompterOpen(true)}
        />
      )}
      <MobileSceneBar rec={rec} />
    </>
  )
}

type MobileTopBarProps = { rec: MobileRecording; onClose: () => void; onOpenPrompter: () => void }

/**
 * Closing is offered only while nothing is recorded; once a scene exists, the way out is to finish
 * or to delete. The flip button is disabled under the same conditions in which the recorder would
 * ignore the call.
 */
function MobileTopBar({ rec, onClose, onOpenPrompter }: MobileTopBarProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  return (
    <div
      className={cn(
        'pointer-events-none absolute inset-x-4 flex h-11 items-center justify-center',
        BELOW_NOTCH,
      )}
    >
      {rec.isEffectivelyIdle && (
        <RoundButton label={t('close_recorder')} className="absolute left-0" onClick={onClose}>
          <XIcon />
        </RoundButton>
      )}
      <RecBadge rec={rec} />
      <div className="absolute top-0 right-0 flex flex-col gap-3">
        <RoundButton
          label={t('flip_camera')}
          disabled={rec.isRecording || !rec.streamsReady}
          onClick={rec.recorder?.flipCameraFacing}
        >
          <SwitchCameraIcon />
        </RoundButton>
        <RoundButton label={t('teleprompter')} onClick={onOpenPrompter}>
          <PresentationIcon />
        </RoundButton>
      </div>
    </div>
  )
}

type MobilePermissionScreenProps = {
  /**
   * Left out when the camera has simply not been asked for yet. The screen then shows the plain
   * explanation, and the text does not get the alert role.
   */
  error?: 'denied' | 'unavailable'
  onContinue: () => void
  onClose: () => void
}

function MobilePermissionScreen({ error, onContinue, onClose }: MobilePermissionScreenProps) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const text = (
    {
      denied: 'permission_blocked',
      unavailable: 'camera_issue.unavailable',
      none: 'permission_text',
    } as const
  )[error ?? 'none']
  return (
    <div className="mx-auto flex h-full max-w-md flex-col p-6 pb-[max(24px,env(safe-area-inset-bottom))] text-center">
      <RoundButton
        label={t('close_recorder')}
        className={cn('absolute left-4', BELOW_NOTCH)}
        onClick={onClose}
      >
        <XIcon />
      </RoundButton>
      <div className="flex flex-1 flex-col items-center justify-center gap-3">
        <span className="mb-2 grid size-16 place-items-center rounded-full bg-white/10">
          <VideoIcon className="size-7" />
        </span>
        <h2 className="text-headline-1">{t('permission_title')}</h2>
        <p role={error && 'alert'} className="text-body-1 text-white/70">
          {t(text)}
        </p>
      </div>
      <Button size="lg" shape="pill" onClick={onContinue}>
        {t('permission_continue')}
      </Button>
    </div>
  )
}
