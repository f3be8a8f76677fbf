import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useBlocker } from 'react-router'

import { useLogOutLoss } from '../../../shell/log-out.tsx'
import { useBeforeUnloadGuard } from '../../../shell/use-before-unload-guard.ts'
import { ExitConfirmDialog } from '../../record-overlay/index.ts'

/** While the page holds the only copy of a take, whatever would end the studio asks first. */
export function useTakeGuard(isHoldingTake: boolean) {
  const { t } = useTranslation('studio', { keyPrefix: 'record_overlay' })
  const [held, setHeld] = useState<() => void>()
  const isLeaving = useRef(false)
  useBeforeUnloadGuard(isHoldingTake)
  useLogOutLoss(
    'page',
    isHoldingTake && {
      title: t('exit_confirm_title'),
      description: t('exit_confirm_description'),
      leaveLabel: t('exit_confirm_leave'),
      stayLabel: t('exit_confirm_cancel'),
    },
  )
  const blocker = useBlocker(({ currentLocation: from, nextLocation: to }) => {
    const staysOpen = to.pathname === from.pathname && new URLSearchParams(to.search).has('record')
    return isHoldingTake && !staysOpen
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
  return {
    ask: (action: () => void) => (isHoldingTake ? setHeld(() => action) : action()),
    question: <ExitConfirmDialog open={isAsking} onOpenChange={close} onConfirmLeave={leave} />,
  }
}
