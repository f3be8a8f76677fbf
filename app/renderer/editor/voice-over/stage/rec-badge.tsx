/*
 * Shows a pulsing dot and the running time of the take, which useTakeTime derives from the
 * playhead and not from a clock, so it stands still whenever the preview does.
 */
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../host/index.ts'
import { useTakeTime, type VoiceOverSession } from '../session/index.ts'

export function RecBadge({ host, session }: { host: EditorHost; session: VoiceOverSession }) {
  const { t } = useTranslation('editor')
  const time = useTakeTime(host, session)
  return (
    <span
      role="timer"
      className="absolute top-3 left-3 flex h-6 items-center gap-1.5 rounded-full bg-recording px-2.5 text-caption-highlight whitespace-nowrap text-white tabular-nums"
    >
      <span className="size-1.5 rounded-full bg-white motion-safe:animate-record-pulse" />
      {t('voice_over_panel.stage.rec', { time })}
    </span>
  )
}
