import { CloudUploadIcon, MessageCircleWarningIcon } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useBlocker } from 'react-router'

import { ProgressBar, Spinner, StatusDialogModal } from '../../design-system/index.ts'
import { uploadBatchProgress } from '../../features/conversations/index.ts'
import type { UploadItem } from '../../features/uploads/index.ts'
import { type LogOutLoss, useLogOutLoss } from '../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../shell/use-before-unload-guard.ts'
import { useTimeLeftText } from '../resources/index.ts'
import { useGivenUpChat, useTakesAtHome, useUnsavedChat } from './unsaved-chat.ts'

/** What leaving the conversation would end, for whatever stands in its place. */
export function useChatLoss(conversationId: string): LogOutLoss | false {
  const { t } = useTranslation('assistant')
  const { isChatUnsaved, takes } = useUnsavedChat(conversationId)
  const body = t('unsaved_chat.leave_body')
  return (
    isChatUnsaved && {
      title: t('unsaved_chat.leave_title'),
      description: takes.length > 0 ? `${body} ${t('unsaved_chat.takes_stay')}` : body,
      leaveLabel: t('unsaved_chat.leave_anyway'),
      stayLabel: t('upload_guard.leave_stay'),
    }
  )
}

function useConversationLeaveGuard(conversationId: string) {
  const chat = useUnsavedChat(conversationId)
  const { fileCount, isChatUnsaved, takes } = chat
  useTakesAtHome(takes, isChatUnsaved)
  useGivenUpChat(conversationId, isChatUnsaved)
  useBeforeUnloadGuard(isChatUnsaved)
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      (fileCount > 0 || isChatUnsaved) && currentLocation.pathname !== nextLocation.pathname,
  )
  return { ...chat, blocker }
}

/** Shows the progress of uploads, and asks before a navigation leaves them or an unsaved chat behind. */
export function ConversationLeaveGuard({ conversationId }: { conversationId: string }) {
  const { t } = useTranslation('assistant')
  const { blocker, isChatUnsaved, ...status } = useConversationLeaveGuard(conversationId)
  const count = status.fileCount
  const chatLoss = useChatLoss(conversationId)
  const question = chatLoss
    ? {
        icon: <MessageCircleWarningIcon />,
        title: chatLoss.title,
        description: chatLoss.description,
        cancelLabel: chatLoss.leaveLabel,
      }
    : {
        icon: <CloudUploadIcon />,
        // The last file may arrive while the question stands.
        title: t('upload_guard.leave_title', { count: Math.max(1, count) }),
        description: t('upload_guard.leave_body'),
        cancelLabel: t('upload_guard.leave_anyway'),
      }
  useLogOutLoss('page', chatLoss)
  // The second press of a double click may come before the next render.
  const answered = useRef<typeof blocker>(null)
  const answer = (choice: 'reset' | 'proceed') => {
    if (answered.current !== blocker) blocker[choice]?.()
    answered.current = blocker
  }
  const stay = () => answer('reset')
  return (
    <>
      {count > 0 && <UploadGuardStatus {...status} />}
      <StatusDialogModal
        {...question}
        status={isChatUnsaved ? 'warning' : 'info'}
        open={blocker.state === 'blocked'}
        onOpenChange={(isOpen) => isOpen || stay()}
        confirmLabel={t('upload_guard.leave_stay')}
        onConfirm={stay}
        onCancel={() => answer('proceed')}
        className="max-w-[min(480px,100vw-32px)]"
      />
    </>
  )
}

const UNSENT = new Set<UploadItem['state']['status']>(['hashing', 'registering'])

function UploadGuardStatus({
  transferring,
  fileCount,
  isDesktop,
}: {
  transferring: UploadItem[]
  fileCount: number
  isDesktop: boolean
}) {
  const { t } = useTranslation('assistant')
  // A file is read to its end before anything of it is sent.
  const isPreparing = transferring.every(({ state }) => UNSENT.has(state.status))
  const progress = uploadBatchProgress(transferring)
  const { percent } = progress
  const status = useTimeLeftText(progress)
  return (
    <div
      role="status"
      className="flex flex-col gap-2 rounded-panel border border-outline bg-surface px-4 py-3"
    >
      <div className="flex items-center gap-2 text-body-2">
        <Spinner />
        <span className="flex-1 font-semibold">
          {t(isPreparing ? 'upload_guard.preparing' : 'upload_guard.uploading', {
            count: fileCount,
          })}
        </span>
        {!isPreparing && (
          <span className="text-caption text-on-surface-muted tabular-nums">
            {status
              ? t('chip.progress_with', { percent, status })
              : t('chip.progress', { percent })}
          </span>
        )}
      </div>
      {!isPreparing && <ProgressBar value={percent} aria-label={t('chip.progress_label')} />}
      <p className="text-caption text-on-surface-muted">
        {t(isDesktop ? 'upload_guard.hint_desktop' : 'upload_guard.hint_web')}
      </p>
    </div>
  )
}
