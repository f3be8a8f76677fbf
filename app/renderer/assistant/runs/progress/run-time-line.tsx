import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { formatDurationText } from '../../../design-system/index.ts'
import type { AgentRun, RunWaitingFor } from '../../../foundation/api/index.ts'
import { briefLevelOf } from '../../brief/draft/index.ts'
import { estimateTimeLabel, useBriefEstimates } from '../../brief/estimates/index.ts'

function useNow(): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return now
}

export function RunTimeLine({ run, waitingFor }: { run: AgentRun; waitingFor: RunWaitingFor }) {
  const { t } = useTranslation('assistant')
  const now = useNow()
  const { status, brief, progress, createdAt } = run
  const { estimates } = useBriefEstimates(brief, !progress?.expectedEndAt)

  const outlookOf = (): string | null => {
    const isLong =
      status === 'QUEUED'
        ? waitingFor === 'PREPARATION'
        : status === 'WAITING_MEDIA' && waitingFor === 'TRANSCODING'
    if (isLong) return t('run.progress.long_videos_note')
    if (status === 'WAITING_MEDIA') return null
    const secondsLeft = (Date.parse(progress?.expectedEndAt ?? '') - now) / 1000
    if (secondsLeft < 60) return t('run.progress.almost_done')
    if (secondsLeft >= 60)
      return t('run.progress.minutes_left', { count: Math.ceil(secondsLeft / 60) })
    const estimate = estimates?.[briefLevelOf(brief)]
    return estimate
      ? t('run.progress.usually_takes', { time: estimateTimeLabel(t, estimate) })
      : null
  }
  const time = formatDurationText((now - Date.parse(createdAt ?? '')) / 1000)
  return (
    <p className="text-caption text-on-surface-muted tabular-nums">
      {[t('run.progress.elapsed', { time }), outlookOf()].filter(Boolean).join(' · ')}
    </p>
  )
}
