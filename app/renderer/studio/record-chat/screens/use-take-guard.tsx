import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useBlocker } from 'react-router'

import { StatusDialogModal } from '../../../design-system/index.ts'
import { type LogOutLoss, useLogOutLoss } from '../../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { ExitConfirmDialog } from '../../record-overlay/index.ts'

/**
 * While the page holds the only copy of a take, whatever would end the studio asks first. The chat
 * behind it may be lost too, and the router knows one blocker at a time, so this asks for both.
 */
export function useTakeGuard(isHoldingTake: boolean, chatLoss: LogOutLoss | false) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const [held, setHeld] = useState<() => void>()
  const isLeaving = useRef(false)
  useBeforeUnloadGuard(isHoldingTake || chatLoss !== false)
  useLogOutLoss(
    'page',
    isHoldingTake && {
      title: t('exit_confirm_title'),
      description: t('exit_confirm_description'),
      leaveLabel: t('exit_confirm_leave'),
      stayLabel: t('exit_confirm_cancel'),
    },
  )
  useLogOutLoss('page', chatLoss)
  const blocker = useBlocker(({ currentLocation: from, nextLocation: to }) => {
    const staysInChat = to.pathname === from.pathname
    const staysOpen = staysInChat && new URLSearchParams(to.search).has('record')
    return (isHoldingTake && !staysOpen) || (chatLoss !== false && !staysInChat)
  })

  function leave(): void {
    isLeaving.current = true
    if (held) held()
    else blocker.proceed?.()
  }

  // The dialog also closes after a confirmation, which must not call the navigation off again.
  function close(): void {
    if (!isLeaving.current) blocker.reset?.()
    isLeaving.current = false
    setHeld(undefined)
  }

  const isAsking = held !== undefined || blocker.state === 'blocked'
  const isAboutTake = isHoldingTake || !chatLoss
  return {
    ask: (action: () => void) => (isHoldingTake ? setHeld(() => action) : action()),
    question: isAboutTake ? (
      <ExitConfirmDialog
        open={isAsking}
        onOpenChange={close}
        onConfirmLeave={leave}
        alsoLost={!held && chatLoss ? chatLoss.description : undefined}
      />
    ) : (
      <StatusDialogModal
        raiseAboveModal
        open={isAsking}
        onOpenChange={close}
        status="warning"
        title={chatLoss.title}
        description={chatLoss.description}
        confirmLabel={chatLoss.stayLabel}
        onConfirm={close}
        cancelLabel={chatLoss.leaveLabel}
        onCancel={leave}
        className="max-w-[min(480px,100vw-32px)]"
      />
    ),
  }
}
