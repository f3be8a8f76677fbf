import { useMutation, useQueryClient } from '@tanstack/react-query'
import { HandIcon, ShieldCheckIcon, UploadIcon } from 'lucide-react'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, showToast } from '../../design-system/index.ts'
import {
  itemsOf,
  recordRunReplacement,
  refreshConversation,
  useConversationUploads,
} from '../../features/conversations/index.ts'
import {
  HiddenFileInput,
  MEDIA_ACCEPT,
  trackLocalMediaAdded,
} from '../../features/uploads/index.ts'
import { type AgentRun, useDomain } from '../../foundation/api/index.ts'
import { UploadItemChip } from '../resources/index.ts'
import { useSingleRequest } from '../run-state/index.ts'
import { OutcomeCard } from './outcome-card.tsx'

const OVERRIDE_CHECK = 'source_length'
const HAND_EDITED = 'references no file an agent run generated'
/** Nothing in the video answers the request: another copy of it wouldn't either. */
const MOMENTS_CHECK = 'moments'

type RunRefusalProps = { run: AgentRun; conversationId: string }

export function RunRefusal({ run, conversationId }: RunRefusalProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run.refused' })
  const { replacements, items } = useConversationUploads()
  const replacement = replacements.find(
    ({ refusedRunId, status }) => refusedRunId === run.runId && status !== 'failed',
  )
  const arriving = itemsOf(replacement?.itemIds ?? [], items).filter(
    ({ state }) => !['uploaded', 'processing', 'ready'].includes(state.status),
  )
  const isHandEdited = run.reasons.some((reason) => reason.includes(HAND_EDITED))
  const isAnswerable =
    run.kind !== 'ITERATE' &&
    run.reason !== MOMENTS_CHECK &&
    !run.overriddenBy &&
    replacement?.status !== 'started'
  return (
    <OutcomeCard
      tone="role-alert"
      icon={<HandIcon />}
      title={t('title')}
      notes={isHandEdited ? [t('hand_edited')] : []}
    >
      {arriving.map((item) => (
        <UploadItemChip key={item.id} item={item} />
      ))}
      {isAnswerable && (
        <RunRefusalActions
          run={run}
          conversationId={conversationId}
          isReplacing={replacement?.status === 'sending'}
        />
      )}
    </OutcomeCard>
  )
}

function useOverrideRun(conversationId: string) {
  const { t } = useTranslation('assistant')
  const { domain } = useDomain()
  const cache = useQueryClient()
  const { mutateAsync, isPending } = useMutation({
    mutationFn: ({ runId, checks }: { runId: string; checks: string[] }) =>
      domain.getAgentRunsContext().override(runId, checks),
    onSuccess: (run, { runId }) => {
      recordRunReplacement(cache, runId, run)
      refreshConversation(cache, conversationId)
    },
  })
  const askOnce = useSingleRequest()
  const override = (runId: string, checks: string[]): void =>
    askOnce(() =>
      mutateAsync({ runId, checks }).catch(() =>
        showToast({ status: 'danger', title: t('run.refused.override_failed') }),
      ),
    )
  return { override, isOverriding: isPending }
}

function RunRefusalActions({
  run,
  conversationId,
  isReplacing,
}: RunRefusalProps & { isReplacing: boolean }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'run.refused' })
  const { enqueue, replaceRunMedia } = useConversationUploads()
  const { override, isOverriding } = useOverrideRun(conversationId)
  const input = useRef<HTMLInputElement>(null)
  const isBusy = isReplacing || isOverriding
  const replace = (files: File[]) => {
    trackLocalMediaAdded(files)
    replaceRunMedia(conversationId, run.runId, enqueue(files))
  }
  return (
    <div className="mt-1 flex flex-wrap gap-2">
      <HiddenFileInput
        ref={input}
        accept={MEDIA_ACCEPT}
        multiple={run.brief.media.length > 1}
        onFiles={replace}
      />
      <Button
        size="sm"
        variant="tinted"
        intent="basic"
        isLoading={isReplacing}
        disabled={isBusy}
        onClick={() => input.current?.click()}
      >
        <UploadIcon aria-hidden />
        {t('upload_original')}
      </Button>
      {run.overridableChecks?.includes(OVERRIDE_CHECK) && (
        <Button
          size="sm"
          variant="ghost"
          intent="neutral"
          isLoading={isOverriding}
          disabled={isBusy}
          onClick={() => override(run.runId, [OVERRIDE_CHECK])}
        >
          <ShieldCheckIcon aria-hidden />
          {t('override')}
        </Button>
      )}
    </div>
  )
}
