/*
 * Builds the window's title from a name, a status and a count of replies, and hands it to
 * `useDocumentTitle`. While the page is hidden, changes between renders are gathered in `missed`;
 * once it is visible again they are dropped.
 */
import { useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { useDocumentTitle } from './use-document-title.ts'

export type TabTitleStatus = {
  name: string | null | undefined
  isWorking: boolean
  /** How the last work ended. */
  outcome: 'done' | 'failed' | null | undefined
  /** How many replies there are; without them none are counted. */
  replies?: number | null
}

type Missed = { outcome: TabTitleStatus['outcome']; replies: number }

const NOTHING_MISSED: Missed = { outcome: null, replies: 0 }

/** Tells in the window's title what happens, and what happened while nobody looked. */
export function useTabTitleStatus({ name, isWorking, outcome, replies }: TabTitleStatus): void {
  const { t } = useTranslation('common')
  const isVisible = useIsPageVisible()
  const [last, setLast] = useState({ isWorking, replies })
  const [missed, setMissed] = useState(NOTHING_MISSED)

  // State is set during render, so React renders again before it shows anything; `last` must be
  // updated too, or this would repeat without end. Replies going from 2 to 5 while hidden add 3. A
  // count that was unknown before adds 0, and a falling one takes nothing away.
  if (last.isWorking !== isWorking || last.replies !== replies) {
    setLast({ isWorking, replies })
    if (!isVisible) {
      setMissed({
        outcome: last.isWorking && !isWorking ? outcome : missed.outcome,
        replies: missed.replies + Math.max((replies ?? 0) - (last.replies ?? replies ?? 0), 0),
      })
    }
  }
  if (isVisible && (missed.outcome || missed.replies > 0)) setMissed(NOTHING_MISSED)

  // Running work goes before a missed outcome.
  const statusKey = isWorking ? 'working' : missed.outcome
  // Three missed replies give `(3) name`. Without a name the label is empty and the title is left
  // as it is.
  const label = name && (missed.replies > 0 ? `(${missed.replies}) ${name}` : name)
  useDocumentTitle(statusKey && label ? `${t(`tab.${statusKey}`)} · ${label}` : label)
}

function useIsPageVisible(): boolean {
  return useSyncExternalStore(
    (onChange) => {
      document.addEventListener('visibilitychange', onChange)
      return () => document.removeEventListener('visibilitychange', onChange)
    },
    () => document.visibilityState === 'visible',
    () => true,
  )
}
