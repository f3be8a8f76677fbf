/*
 * Lays out the side panel in which a take is set up and recorded, and ties the session's devices
 * to the panel being open. Its parts share one session from context: they read slices of its state
 * and write through its methods, so they need no callbacks between them. Settings are locked
 * outside the idle phase, and the source decides whether the camera shapes or a hint is shown
 * below the switches.
 */
import { MicIcon, ScrollTextIcon, TimerIcon, VideoIcon } from 'lucide-react'
import { type ReactNode, useEffect } from 'react'
import { useTranslation } from 'react-i18next'

import { SegmentedControl, Switch } from '../../../design-system/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import {
  useVoiceOverErrorToast,
  useVoiceOverSession,
  useVoiceOverState,
  type VoiceOverSession,
} from '../session/index.ts'
import { CameraShapePicker } from './camera-shape-picker.tsx'
import { CameraVoiceRecordButton } from './camera-voice-record-button.tsx'
import { PermissionAlert } from './permission-alert.tsx'
import { RecordingMonitor } from './recording-monitor.tsx'

/**
 * The values double as the stored source and as the translation keys under source.
 */
const SOURCES = [
  { value: 'voice', SourceIcon: MicIcon },
  { value: 'camera', SourceIcon: VideoIcon },
] as const

export function VoiceOverPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel' })
  const session = useVoiceOverSession()
  const settings = useVoiceOverState(session, (state) => state.settings)
  const isBusy = useVoiceOverState(session, (state) => state.phase !== 'idle')
  // Lives in the session state rather than in the settings. Its switch is also the one option left
  // enabled during a take, so the prompter can be opened or closed while recording.
  const isPrompterOpen = useVoiceOverState(session, (state) => state.prompterOpen)
  useArmed(session)

  return (
    <>
      <PanelHeader title={t('title')} onClose={onClose} />
      <div className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto px-4 pb-4 *:shrink-0">
        <SegmentedControl
          ariaLabel={t('source.label')}
          className="w-full *:flex-1"
          value={settings.source}
          disabled={isBusy}
          onChange={(source) => session.updateSettings({ source })}
          options={SOURCES.map(({ value, SourceIcon }) => ({
            value,
            label: (
              <span className="flex items-center justify-center gap-1.5">
                <SourceIcon className="size-4" />
                {t(`source.${value}`)}
              </span>
            ),
          }))}
        />
        <RecordingMonitor host={host} session={session} />
        <PermissionAlert session={session} />
        <div className="divide-y divide-outline rounded-extra-large border border-outline">
          <OptionSwitch
            icon={<TimerIcon />}
            label={t('options.countdown')}
            checked={settings.countdownEnabled}
            disabled={isBusy}
            onCheckedChange={(countdownEnabled) => session.updateSettings({ countdownEnabled })}
          />
          <OptionSwitch
            icon={<ScrollTextIcon />}
            label={t('options.prompter')}
            checked={isPrompterOpen}
            onCheckedChange={session.setPrompterOpen}
          />
        </div>
        {settings.source === 'camera' ? (
          <CameraShapePicker session={session} />
        ) : (
          <p className="text-caption text-on-surface-muted">{t('record.idle_hint')}</p>
        )}
      </div>
      <footer className="border-t border-outline px-4 py-3">
        <CameraVoiceRecordButton host={host} session={session} />
      </footer>
    </>
  )
}

/** The lane shows, and the chosen camera runs, for as long as the panel is open. */
function useArmed(session: VoiceOverSession): void {
  const report = useVoiceOverErrorToast()
  // A string key for the camera that should run, such as null:2 for the default camera at revision
  // 2, or undefined when only the voice is recorded. Being a primitive, it compares equal between
  // unrelated state changes, so the effect below runs again only for another camera, newly granted
  // access or another source.
  const wantedCamera = useVoiceOverState(session, ({ settings, devicesRevision }) =>
    settings.source === 'camera' ? `${settings.cameraId}:${devicesRevision}` : undefined,
  )
  // Kept apart from the camera effect, so that switching cameras does not disarm and rearm the
  // session.
  useEffect(() => {
    session.setArmed(true)
    return () => session.setArmed(false)
  }, [session])
  useEffect(() => {
    if (wantedCamera === undefined) return
    // When the key changes, React runs the old cleanup first. That order matters: openCamera gives
    // back a stream that is already open, so without the close the former camera would stay.
    session.openCamera(report)
    // Handed over without its object, as is setPrompterOpen above, so these session methods must
    // not depend on this.
    return session.closeCamera
  }, [session, report, wantedCamera])
}

type OptionSwitchProps = {
  icon: ReactNode
  label: string
  checked: boolean
  /**
   * Left out for the prompter, whose switch then stays usable in every phase.
   */
  disabled?: boolean
  onCheckedChange: (checked: boolean) => void
}

/**
 * The wrapping label makes the whole row clickable and names the switch. Everything besides icon
 * and label is passed on to Switch unchanged.
 */
function OptionSwitch({ icon, label, ...choice }: OptionSwitchProps) {
  return (
    <label className="flex h-11 items-center gap-2.5 px-3 text-body-2 font-medium [&>svg]:size-4 [&>svg]:text-on-surface-muted">
      {icon}
      <span className="flex-1 truncate">{label}</span>
      <Switch size="sm" {...choice} />
    </label>
  )
}
