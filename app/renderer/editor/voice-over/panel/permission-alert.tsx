/*
 * Tells the user why the camera or microphone cannot be used and offers another try. The session's
 * accessIssue is the only input: without one nothing is rendered, and otherwise its code picks the
 * icon and the texts.
 */
import { MicOffIcon, VideoOffIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../session/index.ts'

export function PermissionAlert({ session }: { session: VoiceOverSession }) {
  const { t } = useTranslation('editor', { keyPrefix: 'voice_over_panel.permission' })
  const issue = useVoiceOverState(session, (state) => state.accessIssue)
  if (!issue) return null
  // The code joins device and cause, so camera_unavailable gives camera and missing. Any ending
  // other than denied counts as missing.
  const kind = issue.startsWith('camera') ? 'camera' : 'microphone'
  const trouble = issue.endsWith('denied') ? 'blocked' : 'missing'
  const KindIcon = kind === 'camera' ? VideoOffIcon : MicOffIcon
  return (
    <div
      role="alert"
      // In a low window it would lie below the fold.
      ref={revealOnce}
      className="flex gap-2.5 rounded-extra-large bg-alert-container p-3 text-on-alert-container"
    >
      <KindIcon className="mt-0.5 size-4 shrink-0" />
      <div className="flex flex-col items-start gap-1">
        <p className="text-body-2 font-semibold">{t(`${kind}_${trouble}_title`)}</p>
        <p className="text-caption">{t(`${kind}_${trouble}_body`)}</p>
        <Button
          size="sm"
          variant="tinted"
          intent="basic"
          className="mt-1.5 h-8"
          onClick={() => void session.requestAccess(kind)}
        >
          {t('retry')}
        </Button>
      </div>
    </div>
  )
}

/**
 * Kept outside the component so that its identity is stable. React calls a ref function again
 * whenever it receives a new one, so an inline arrow would scroll on every render. On unmount it
 * gets null, which is skipped.
 */
function revealOnce(alert: HTMLElement | null): void {
  alert?.scrollIntoView({ block: 'nearest' })
}
