/*
 * Renders what the draft has to tell or ask the person: a banner while the assistant works, a
 * question when the head has moved and a question before leaving with unsaved work. The answers go
 * back to the conflict and leave guard hooks, except that loading the latest version is first
 * checked here against the leave conditions.
 */
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Spinner, StatusDialogModal } from '../../../design-system/index.ts'
import { HeadMovedDialog } from '../../../features/clip-documents/index.ts'
import { areLeaveConditionsMet, hasLeaveConditions } from '../../../shell/leave-conditions.ts'
import type { EditorDraft, LoadLatest } from './use-editor-draft.ts'
import { useLeaveGuard } from './use-leave-guard.ts'

type EditorDraftDialogsProps = { editorDraft: EditorDraft; onLoadLatest: LoadLatest }

export function EditorDraftDialogs({ editorDraft, onLoadLatest }: EditorDraftDialogsProps) {
  const { draft, conflict, isWaitingForAssistant } = editorDraft
  const leaving = useLeaveGuard(draft)
  // The snapshot is reduced to a boolean, so only a change of that value renders the dialogs
  // again.
  const isKeptHere = useSyncExternalStore(
    draft.subscribe,
    () => !draft.getSnapshot().hasLocalWriteFailed,
  )

  async function loadLatest(): Promise<void> {
    // Compared with the state after the wait. If a recording held the page and has ended since,
    // true no longer equals false: nothing is loaded, and the person can decide again with the
    // recording in the draft.
    const wasHeld = hasLeaveConditions()
    const mayLeave = await areLeaveConditionsMet()
    // A recording that was saved meanwhile is among the changes that would go.
    if (mayLeave && wasHeld === hasLeaveConditions()) onLoadLatest(() => draft.discard())
  }

  // The question about leaving comes first: the other dialog stays closed meanwhile, so the two
  // never overlap.
  return (
    <>
      {isWaitingForAssistant && <AssistantWorkingBanner />}
      <HeadMovedDialog
        open={conflict.isAsking && !leaving.isAskingToLeave}
        onLoadLatest={() => void loadLatest()}
        onKeepMine={conflict.keepMine}
        onDismiss={conflict.dismiss}
      />
      <LeaveWithoutSavingDialog {...leaving} isKeptHere={isKeptHere} />
    </>
  )
}

/**
 * The banner lets clicks through to the editor beneath it.
 */
function AssistantWorkingBanner() {
  const { t } = useTranslation('projects')
  return (
    <AlertBanner
      intent="info"
      icon={<Spinner />}
      className="pointer-events-none fixed top-17 left-1/2 z-sticky w-max max-w-lg -translate-x-1/2 shadow-medium"
    >
      {t('editor.assistant_working')}
    </AlertBanner>
  )
}

/**
 * Closing the dialog counts as staying. The description depends on whether the work could be
 * written on this computer.
 */
function LeaveWithoutSavingDialog(
  props: ReturnType<typeof useLeaveGuard> & { isKeptHere: boolean },
) {
  const { t } = useTranslation(['projects', 'common'])
  return (
    <StatusDialogModal
      open={props.isAskingToLeave}
      onOpenChange={(isOpen) => !isOpen && props.stay()}
      status="warning"
      title={t('editor.leave_title')}
      description={t(props.isKeptHere ? 'editor.leave_body' : 'editor.leave_body_not_kept')}
      confirmLabel={t('editor.leave_confirm')}
      onConfirm={props.leave}
      cancelLabel={t('editor.leave_cancel')}
      closeLabel={t('common:close')}
    />
  )
}
