import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { useLogOutLoss } from '../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import type { EditorHost } from '../host/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../voice-over/index.ts'
import { LeaveQuestion } from './leave-question.tsx'

type ArrivalGuardProps = { host: EditorHost; voiceOver: VoiceOverSession }

/** Asks before anything ends an editor while the project does not have all that was added to it. */
export function ArrivalGuard({ host, voiceOver }: ArrivalGuardProps) {
  const { t } = useTranslation(['editor', 'projects'])
  const { uploads } = host.media
  const arriving = useSyncExternalStore(uploads.subscribe, uploads.getSnapshot)
  const recordings = arriving.filter(({ isRecording }) => isRecording)
  const isTaking = useVoiceOverState(
    voiceOver,
    ({ phase }) => phase === 'recording' || phase === 'processing',
  )
  const hasFailed = recordings.some(({ status }) => status === 'failed')
  const holdsRecording = isTaking || recordings.length > 0
  // A file that failed is still on the computer.
  const isHolding = holdsRecording || arriving.some(({ status }) => status !== 'failed')
  const texts = holdsRecording
    ? {
        title: t('recording_guard.title'),
        description: t(hasFailed ? 'recording_guard.failed' : 'recording_guard.saving'),
        leaveLabel: t('recording_guard.leave'),
      }
    : {
        title: t('arrival_guard.title'),
        description: t('arrival_guard.description'),
        leaveLabel: t('projects:editor.leave_confirm'),
      }
  const question = { ...texts, stayLabel: t('projects:editor.leave_cancel') }
  useBeforeUnloadGuard(isHolding)
  useLogOutLoss('page', isHolding && question)
  return isHolding && <LeaveQuestion {...question} endsSafely />
}
