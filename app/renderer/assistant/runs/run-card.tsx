import { useQueryClient } from '@tanstack/react-query'
import { BanIcon, CheckIcon, PaletteIcon, RotateCwIcon, XIcon } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import {
  refreshConversation,
  textMessageOf,
  useConversationComposer,
  useConversationSender,
} from '../../features/conversations/index.ts'
import { type AgentRun, runEditStyleOf } from '../../foundation/api/index.ts'
import { inspirationLabelOf, useFamilyTexts } from '../edit-styles/index.ts'
import { isRunActive, type StartOverState, useRunQuery } from '../run-state/index.ts'
import { OutcomeCard, RunNotes } from './outcome-card.tsx'
import { RunProgress } from './progress/run-progress.tsx'
import { RunRefusal } from './run-refusal.tsx'
import { RunResources } from './run-resources.tsx'
import { useStartOverAfterCancel } from './use-start-over-after-cancel.ts'

const FEWER_OUTPUTS = /(\d+) outputs asked, (\d+) delivered/

type RunCardProps = {
  runId: string
  conversationId: string
  isSuperseded: boolean
  startOver?: StartOverState | null
}

export function RunCard({ runId, conversationId, isSuperseded, startOver }: RunCardProps) {
  const { t } = useTranslation('assistant')
  const { data: run, isError } = useRunQuery(runId)
  const isPreparing = useStartOverAfterCancel(run?.status, startOver)
  const isActive = isRunActive(run?.status)
  useRefreshWhenEnded(conversationId, isActive)
  // A run that is known stays on screen when it can't be fetched anew.
  if (!run) return isError ? <p className="text-body-2 text-error">{t('run.load_failed')}</p> : null
  return (
    <div className="w-full">
      {isActive && <RunProgress run={run} />}
      <div aria-live="polite">
        {run.status === 'REFUSED' && <RunRefusal run={run} conversationId={conversationId} />}
        {run.status === 'SUCCEEDED' && <SucceededRun run={run} />}
        {run.status === 'FAILED' && <FailedRun isSuperseded={isSuperseded} />}
        {run.status === 'CANCELLED' && <CancelledRun run={run} isPreparing={isPreparing} />}
      </div>
    </div>
  )
}

/** A run that is cancelled or fails brings no message, yet it has changed its conversation. */
function useRefreshWhenEnded(conversationId: string, isActive: boolean): void {
  const cache = useQueryClient()
  const wasActive = useRef(false)
  useEffect(() => {
    if (wasActive.current && !isActive) refreshConversation(cache, conversationId)
    wasActive.current = isActive
  }, [cache, conversationId, isActive])
}

function useFewerOutputsNotes({ reasons }: AgentRun): string[] {
  const { t } = useTranslation('assistant')
  return reasons.flatMap((reason) => {
    const [, asked, delivered] = FEWER_OUTPUTS.exec(reason) ?? []
    return asked ? t('run.fewer_outputs', { count: Number(asked), delivered }) : []
  })
}

function SucceededRun({ run }: { run: AgentRun }) {
  const { t } = useTranslation('assistant')
  return (
    <OutcomeCard
      tone="role-success"
      icon={<CheckIcon />}
      title={t('run.status.SUCCEEDED')}
      notes={useFewerOutputsNotes(run)}
    >
      <RunEditStyle run={run} />
      {run.resources?.length > 0 && <RunResources resources={run.resources} />}
    </OutcomeCard>
  )
}

function RunEditStyle({ run }: { run: AgentRun }) {
  const { t } = useTranslation('assistant')
  const textsOf = useFamilyTexts()
  const style = runEditStyleOf(run)
  if (!style) return null
  const family = textsOf(style.family).name
  const inspiration = inspirationLabelOf(style.inspiration)
  return (
    <p className="flex items-center gap-1.5 text-caption text-on-surface-muted">
      <PaletteIcon aria-hidden className="size-3.5" />
      {inspiration
        ? t('run.edit_style', { family, inspiration })
        : t('run.edit_style_family', { family })}
    </p>
  )
}

function FailedRun({ isSuperseded }: { isSuperseded: boolean }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run' })
  const { send } = useConversationSender()
  const { focusComposer } = useConversationComposer()

  function startOver(): void {
    // The button goes away with the brief that follows, and the keyboard's place with it.
    focusComposer()
    send(textMessageOf(t('start_over_request')))
  }

  return (
    <OutcomeCard
      tone="role-error"
      icon={<XIcon />}
      title={t('status.FAILED')}
      notes={[t('failed_reason')]}
    >
      {!isSuperseded && (
        <Button
          size="sm"
          variant="tinted"
          intent="basic"
          className="mt-1 self-start"
          onClick={startOver}
        >
          <RotateCwIcon aria-hidden />
          {t('start_over')}
        </Button>
      )}
    </OutcomeCard>
  )
}

function CancelledRun({ run, isPreparing }: { run: AgentRun; isPreparing: boolean }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run' })
  return (
    <>
      <p className="flex items-center gap-2 text-body-2 text-on-surface-muted">
        <BanIcon aria-hidden className="size-4 shrink-0" />
        {t('status.CANCELLED')}
        {isPreparing && ` · ${t('preparing_brief')}`}
      </p>
      <RunNotes notes={useFewerOutputsNotes(run)} />
    </>
  )
}
