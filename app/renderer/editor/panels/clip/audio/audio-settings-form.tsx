/*
 * Shows speed, volume and fade sliders for one clip that carries sound, and turns slider values
 * into project edits. The clip is looked up again from the project on each render, and the edits
 * find it by id in the project they are given.
 */
import {
  type AudioClip,
  type AudioTrack,
  type Composition,
  findClip,
  isHeardClip,
  secondsToTicks,
  setClipSound,
  setItemSpeed,
  ticksToSeconds,
  type VideoClip,
} from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { editOf, type EditorHost } from '../../../host/index.ts'
import { SliderInputField } from '../../../inspector/index.ts'

const speedRange = { min: 0.1, max: 4 }
/**
 * In percent: a gain of 1 shows as 100, and the top of the slider writes a gain of 2.
 */
const volumeMax = 200
const fadeMaxSeconds = 5

type ClipWithSound = (AudioClip | VideoClip) & { audio: AudioTrack }

export function audioClipOfSelection(
  project: Composition,
  ids: readonly string[],
): ClipWithSound | undefined {
  // The form edits a single clip, so an empty or multiple selection gives undefined.
  const clip = ids.length === 1 ? findClip(project, ids[0]!) : undefined
  const hasSound = isHeardClip(clip) && clip.audio
  return hasSound ? (clip as ClipWithSound) : undefined
}

export function AudioSettingsForm({ host, clipId }: { host: EditorHost; clipId: string }) {
  const { t } = useTranslation('native-editor')
  const clip = audioClipOfSelection(host.project, [clipId])
  if (!clip) return null
  const { audio } = clip
  const soundEdit = (fields: Parameters<typeof setClipSound>[2]) =>
    editOf((project) => setClipSound(project, clipId, fields))

  // A fade may last five seconds or the length of the clip, whichever is shorter: a clip of 2 s
  // stops the slider at 2.
  const fadeField = (side: 'fadeIn' | 'fadeOut', label: string) => (
    <SliderInputField
      host={host}
      label={label}
      min={0}
      max={Math.min(fadeMaxSeconds, ticksToSeconds(clip.durationTicks))}
      step={0.1}
      suffix="s"
      value={ticksToSeconds(audio[side]?.durationTicks ?? 0)}
      edit={(seconds) => {
        // Changing the length keeps the easing that the fade already has; a new fade starts as
        // linear.
        const easing = audio[side]?.easing ?? 'linear'
        const fade = { durationTicks: secondsToTicks(seconds), easing }
        // Zero removes the fade from that side instead of storing one without length.
        return soundEdit({ [side]: seconds > 0 ? fade : undefined })
      }}
    />
  )

  return (
    <div className="flex flex-col gap-3">
      <SliderInputField
        host={host}
        label={t('audio_form.speed')}
        {...speedRange}
        step={0.1}
        suffix="x"
        value={Math.round((clip.speed ?? 1) * 10) / 10}
        edit={(speed) => (project) => setItemSpeed(project, clipId, speed)}
      />
      <SliderInputField
        host={host}
        label={t('audio_form.volume')}
        min={0}
        max={volumeMax}
        value={Math.round((audio.gain ?? 1) * 100)}
        edit={(volume) => soundEdit({ gain: volume / 100 })}
      />
      {fadeField('fadeIn', t('audio_form.fade_in'))}
      {fadeField('fadeOut', t('audio_form.fade_out'))}
    </div>
  )
}
