/*
 * Watches two sources for recordings at risk: the uploads in the host's media and the phase of the
 * voice-over session. While either holds one, three ways out are guarded with the same wording:
 * unloading the page, logging out, and leaving the editor within the app. Once neither holds
 * anything, the guards get false and the question is unmounted.
 */
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { StatusDialogModal } from '../../design-system/index.ts'
import { useLeaveQuestion } from '../../shell/leave-conditions.ts'
import { useLogOutLoss } from '../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import type { EditorHost } from '../host/index.ts'
import { useVoiceOverState, type VoiceOverSession } from '../voice-over/index.ts'

type RecordingGuardProps = { host: EditorHost; voiceOver: VoiceOverSession }

/** Asks before anything ends an editor that holds a recording which the project does not have yet. */
export function RecordingGuard({ host, voiceOver }: RecordingGuardProps) {
  const { t } = useTranslation(['editor', 'projects'])
  const { uploads } = host.media
  // Ordinary uploads are left out: only those marked as recordings hold the person back.
  const recordings = useSyncExternalStore(uploads.subscribe, uploads.getSnapshot).filter(
    ({ isRecording }) => isRecording,
  )
  // Processing counts too, which covers a take that has stopped but is not among the uploads yet.
  const isTaking = useVoiceOverState(
    voiceOver,
    ({ phase }) => phase === 'recording' || phase === 'processing',
  )
  // One failed recording among several is enough for the "failed" wording. A failed one also still
  // counts as held, so the guard stays up until it leaves the uploads.
  const hasFailed = recordings.some(({ status }) => status === 'failed')
  const isHolding = isTaking || recordings.length > 0
  const question = {
    title: t('recording_guard.title'),
    description: t(hasFailed ? 'recording_guard.failed' : 'recording_guard.saving'),
    leaveLabel: t('recording_guard.leave'),
    stayLabel: t('projects:editor.leave_cancel'),
  }
  useBeforeUnloadGuard(isHolding)
  useLogOutLoss('page', isHolding && question)
  return isHolding && <LeaveQuestion {...question} />
}

type LeaveQuestionProps = Record<'title' | 'description' | 'leaveLabel' | 'stayLabel', string>

/**
 * A component of its own, so that the leave hook runs only while something is held. Staying is the
 * confirming choice, and closing the dialog in another way counts as staying; only the cancel
 * button leaves.
 */
function LeaveQuestion({ title, description, leaveLabel, stayLabel }: LeaveQuestionProps) {
  const { t } = useTranslation('common')
  const { isAsked, leave, stay } = useLeaveQuestion({ endsSafely: true })
  return (
    <StatusDialogModal
      raiseAboveModal
      open={isAsked}
      onOpenChange={stay}
      status="warning"
      title={title}
      description={description}
      confirmLabel={stayLabel}
      onConfirm={stay}
      cancelLabel={leaveLabel}
      onCancel={leave}
      closeLabel={t('close')}
    />
  )
}
