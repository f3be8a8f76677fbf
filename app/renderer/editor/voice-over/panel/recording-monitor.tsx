/*
 * Shows what the chosen source is picking up: the camera picture, or bars that move with the
 * microphone. The device menus lie over its lower edge, the microphone's in both modes since a
 * camera take needs a voice too, and a red frame with a badge is added while recording. Bars and
 * menus read the session for themselves, so a new level redraws only LevelBars.
 */
import { MicIcon, VideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, Select } from '../../../design-system/index.ts'
import { CameraVideo, useMediaDevices } from '../../../features/capture/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../session/index.ts'
import { RecBadge } from '../stage/index.ts'
import { useMicrophoneLevels } from './use-microphone-levels.ts'

/**
 * Number of frequency bands measured. Twice as many bars are drawn, 28 in all, because each band
 * appears on both sides of the middle.
 */
const BANDS = 14
const FULL_BAR_HEIGHT = 120
/**
 * Stands for a null device id in the menu, as the entry needs a string value. It is turned back
 * into null before it reaches the settings.
 */
const SYSTEM_DEFAULT = 'system-default'

/**
 * Links each menu to the browser's device kind and to the settings field that holds its choice.
 * The microphone's field is the plain deviceId, not a name that matches cameraId.
 */
const DEVICES = {
  camera: { kind: 'videoinput', setting: 'cameraId', DeviceIcon: VideoIcon },
  mic: { kind: 'audioinput', setting: 'deviceId', DeviceIcon: MicIcon },
} as const

export function RecordingMonitor({
  host,
  session,
}: {
  host: EditorHost
  session: VoiceOverSession
}) {
  const { t } = useTranslation('editor')
  const isCamera = useVoiceOverState(session, (state) => state.settings.source === 'camera')
  const isRecording = useVoiceOverState(session, (state) => state.phase === 'recording')
  const camera = useVoiceOverState(session, (state) => state.cameraStream)
  return (
    <div
      className={cn(
        'relative h-45.5 overflow-clip rounded-extra-large',
        isCamera ? 'bg-black' : 'bg-wash/5',
      )}
    >
      {isCamera ? (
        <CameraVideo stream={camera} label={t('voice_over_panel.monitor.camera')} />
      ) : (
        <LevelBars session={session} isRecording={isRecording} />
      )}
      {isRecording && (
        <div className="absolute inset-0 rounded-[inherit] ring-2 ring-recording ring-inset">
          <RecBadge host={host} session={session} />
        </div>
      )}
      <div className="absolute inset-x-1.5 bottom-2 flex justify-center gap-1">
        {isCamera && <DeviceSelect session={session} device="camera" hasIcon />}
        <DeviceSelect session={session} device="mic" hasIcon={isCamera} />
      </div>
    </div>
  )
}

/** Mirrored: the lowest band stands in the middle. */
function LevelBars({ session, isRecording }: { session: VoiceOverSession; isRecording: boolean }) {
  const levels = useMicrophoneLevels(session, BANDS)
  // The point between the two central bars, 13.5 for 14 bands. Bars 13 and 14 both lie 0.5 away
  // and floor to band 0, while bars 0 and 27 lie 13.5 away and floor to band 13.
  const middle = BANDS - 0.5
  return (
    <div aria-hidden className="flex h-38 items-center justify-center gap-1 contain-strict">
      {Array.from({ length: BANDS * 2 }, (_, bar) => {
        const distance = Math.abs(bar - middle)
        // Height in pixels during silence: about 9.8 beside the middle, falling to 4 at both ends.
        // The level fills the remaining space, so a level of 1 reaches 120 for every bar. Before
        // the first reading levels is empty and counts as 0, which leaves this resting shape.
        const rest = 4 + 6 * (1 - distance / middle)
        return (
          <span
            key={bar}
            className={cn('w-1 rounded-full', isRecording ? 'bg-recording' : 'bg-main')}
            style={{
              height: rest + (FULL_BAR_HEIGHT - rest) * (levels[Math.floor(distance)] ?? 0),
            }}
          />
        )
      })}
    </div>
  )
}

type DeviceSelectProps = { session: VoiceOverSession; device: 'camera' | 'mic'; hasIcon: boolean }

function DeviceSelect({ session, device, hasIcon }: DeviceSelectProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel' })
  const { kind, setting, DeviceIcon } = DEVICES[device]
  const chosen = useVoiceOverState(session, (state) => state.settings[setting])
  const isBusy = useVoiceOverState(session, (state) => state.phase !== 'idle')
  // Packed into one string so that the selector returns an equal value until a part really
  // changes. Opening a device can reveal names the browser hid before permission, which is why the
  // stream, the phase and the revision all take part.
  const refreshKey = useVoiceOverState(
    session,
    (state) => `${state.cameraStream?.id}:${state.phase}:${state.devicesRevision}`,
  )
  const devices = useMediaDevices(kind, refreshKey)
  // Browsers leave labels blank until access is granted, so such devices are numbered from 1. If
  // the stored id is not in this list, the menu shows the default entry but leaves the setting as
  // it is.
  const items = [
    { value: SYSTEM_DEFAULT, label: t(`${device}.default`) },
    ...devices.map(({ deviceId, label }, index) => ({
      value: deviceId,
      label: label || t(`${device}.unnamed`, { number: index + 1 }),
    })),
  ]
  return (
    <div className="relative flex min-w-0 items-center rounded-full bg-surface">
      <Select
        aria-label={t(`${device}.device`)}
        className={cn(
          'h-7 w-auto min-w-0 gap-0.5 rounded-full border-outline pr-1.5 pl-3 text-small font-medium *:first:max-w-27.5',
          hasIcon && 'pl-6.5',
        )}
        items={items}
        value={items.find(({ value }) => value === chosen)?.value ?? SYSTEM_DEFAULT}
        disabled={isBusy}
        onChange={(value) =>
          session.updateSettings({ [setting]: value === SYSTEM_DEFAULT ? null : value })
        }
      />
      {hasIcon && (
        <DeviceIcon className="pointer-events-none absolute left-2 size-3.5 text-on-surface-muted" />
      )}
    </div>
  )
}
