/*
 * Offers the same sound form in two places: a side panel that follows the selection, and a popover
 * button for a clip id given by the caller.
 */
import { Volume2Icon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { type EditorHost, selectedIdsOf, type SidePanelProps } from '../../../host/index.ts'
import { SettingsPopoverButton } from '../../../inspector/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../../parts/index.ts'
import { audioClipOfSelection, AudioSettingsForm } from './audio-settings-form.tsx'

export function ClipAudioPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('native-editor')
  const clip = audioClipOfSelection(host.project, selectedIdsOf(host))
  // Stands before the early return because React needs the same hooks on each render.
  useCloseWithout(clip, onClose)
  if (!clip) return null
  // The key remounts the form when another clip is selected, so no slider state carries over
  // between clips.
  return (
    <PanelFrame>
      <PanelHeader title={t('audio_form.title')} onClose={onClose} />
      <PanelBody>
        <AudioSettingsForm key={clip.id} host={host} clipId={clip.id} />
      </PanelBody>
    </PanelFrame>
  )
}

export function AudioPopoverButton({ host, clipId }: { host: EditorHost; clipId: string }) {
  const { t } = useTranslation('native-editor')
  return (
    <SettingsPopoverButton label={t('audio_form.title')} icon={<Volume2Icon />}>
      <AudioSettingsForm host={host} clipId={clipId} />
    </SettingsPopoverButton>
  )
}
