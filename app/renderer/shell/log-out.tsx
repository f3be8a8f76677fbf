import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { dismissClosableToasts, StatusDialogModal } from '../design-system/index.ts'
import { useSession } from '../foundation/session/index.ts'

/** What logging out would end, in the words of the question that comes before it. */
export type LogOutLoss = {
  title: string
  description: string
  leaveLabel: string
  stayLabel: string
}

/** The page's own loss gives the question its title; what runs above the pages only joins in. */
const SOURCES = ['page', 'jobs'] as const

type LossSource = (typeof SOURCES)[number]

const losses = new Set<{ source: LossSource; loss: LogOutLoss }>()

/** While there is a loss, logging out asks first. */
export function useLogOutLoss(source: LossSource, loss: LogOutLoss | false): void {
  useEffect(() => {
    if (!loss) return
    const entry = { source, loss }
    losses.add(entry)
    return () => void losses.delete(entry)
  })
}

/** For what runs above the pages while `isRunning`. */
export function useRunningWorkLoss(
  isRunning: boolean,
  description: 'description' | 'recording' | 'b_roll',
): void {
  const { t } = useTranslation('shared', { keyPrefix: 'log_out' })
  useLogOutLoss(
    'jobs',
    isRunning && {
      title: t('title'),
      description: t(description),
      leaveLabel: t('leave'),
      stayLabel: t('stay'),
    },
  )
}

export function useLogOut() {
  const { removeSession } = useSession()
  const [asked, setAsked] = useState<LogOutLoss[]>([])
  const [isAsking, setAsking] = useState(false)

  function leave(): void {
    // Their buttons would lead the next person into this account.
    dismissClosableToasts()
    void removeSession()
  }

  function logOut(): void {
    const found = SOURCES.flatMap((source) =>
      [...losses].filter((entry) => entry.source === source).map(({ loss }) => loss),
    )
    if (found.length === 0) return leave()
    setAsked(found)
    setAsking(true)
  }

  const stay = () => setAsking(false)
  const logOutQuestion = asked[0] && (
    <StatusDialogModal
      raiseAboveModal
      open={isAsking}
      onOpenChange={stay}
      status="warning"
      title={asked[0].title}
      description={[...new Set(asked.map(({ description }) => description))].map((description) => (
        <span key={description} className="not-first:mt-2 block">
          {description}
        </span>
      ))}
      cancelLabel={asked[0].leaveLabel}
      onCancel={leave}
      confirmLabel={asked[0].stayLabel}
      onConfirm={stay}
      className="max-w-[min(480px,100vw-32px)]"
    />
  )
  return { logOut, logOutQuestion }
}
