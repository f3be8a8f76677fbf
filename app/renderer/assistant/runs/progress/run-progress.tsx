import { useQueries } from '@tanstack/react-query'
import { CircleCheckIcon, CircleIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { ShimmerText, Spinner } from '../../../design-system/index.ts'
import { mediaQueryOptions } from '../../../features/uploads/index.ts'
import { type AgentRun, type RunWaitingFor, useDomain } from '../../../foundation/api/index.ts'
import { Swap, THREAD_CARD } from '../../cards/index.ts'
import { hasClipsGoal, type RunStep, runStepsOf } from './run-steps.ts'
import { RunTimeLine } from './run-time-line.tsx'

const COUNT_TEXTS = {
  moments: 'moments_found',
  clips: 'clips_ready',
  videos: 'videos_ready',
} as const

const STEP_ICONS = {
  done: <CircleCheckIcon className="size-4.5 text-success" />,
  current: <Spinner size="sm" intent="main" isBackgroundVisible />,
  upcoming: <CircleIcon className="size-4.5 text-outline-field opacity-60" />,
}

/** A run that doesn't say what it waits for, while all its videos are there, waits for their conversion. */
function useWaitingFor({ status, waitingFor, brief }: AgentRun): RunWaitingFor {
  const { domain } = useDomain()
  const mediaIds = status === 'WAITING_MEDIA' && !waitingFor ? brief.media : []
  const records = useQueries({
    queries: mediaIds.map((mediaId) => mediaQueryOptions(domain, mediaId)),
  })
  const areStored = records.length > 0 && records.every(({ data }) => data?.status === 'READY')
  return areStored ? 'TRANSCODING' : waitingFor
}

function titleKeyOf(run: AgentRun, waitingFor: RunWaitingFor) {
  if (run.status !== 'WAITING_MEDIA') return hasClipsGoal(run) ? 'clipping' : 'editing'
  if (waitingFor === 'IMPORT') return 'importing'
  return waitingFor === 'TRANSCODING' ? 'transcoding' : 'waiting_media'
}

export function RunProgress({ run }: { run: AgentRun }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run.progress' })
  const waitingFor = useWaitingFor(run)
  const title = t(`title.${titleKeyOf(run, waitingFor)}`, { count: run.brief.outputs })
  return (
    <section className={THREAD_CARD}>
      <header className="flex flex-col gap-0.5 px-5 pt-4">
        <h3 aria-live="polite" className="text-body-1 font-semibold">
          <Swap id={title} shift={4} seconds={0.2} className="block">
            {run.status === 'RUNNING' ? (
              title
            ) : (
              <ShimmerText className="mx-0 w-fit">{title}</ShimmerText>
            )}
          </Swap>
        </h3>
        <RunTimeLine run={run} waitingFor={waitingFor} />
      </header>
      <ol className="flex flex-col gap-2.5 px-5 py-4">
        {runStepsOf(run, waitingFor).map((step) => (
          <Step key={step.stage} {...step} />
        ))}
      </ol>
      <p className="border-t border-outline px-5 py-3 text-caption text-on-surface-muted">
        {t(hasClipsGoal(run) ? 'stay_free_clips' : 'stay_free_videos')}
      </p>
    </section>
  )
}

function Step({ label, state, count }: RunStep) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run.progress' })
  const text = t(`steps.${label}`)
  return (
    <li
      aria-current={state === 'current' ? 'step' : undefined}
      className="flex items-center gap-2.5 text-body-2"
    >
      <Swap id={state} shift={5} seconds={0.22} className="grid size-5 shrink-0 place-items-center">
        {STEP_ICONS[state]}
      </Swap>
      {state === 'current' ? (
        <ShimmerText className="mx-0 font-medium">{text}</ShimmerText>
      ) : (
        <span className="text-on-surface-muted">{text}</span>
      )}
      {count && (
        <Swap
          id={`${count.done}/${count.count}`}
          shift={5}
          seconds={0.22}
          className="ml-auto text-right text-caption text-on-surface-muted tabular-nums"
        >
          {t(COUNT_TEXTS[count.kind], { done: count.done, count: count.count })}
        </Swap>
      )}
    </li>
  )
}
