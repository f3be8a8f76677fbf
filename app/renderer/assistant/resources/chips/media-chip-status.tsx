/*
 * Turns the state of a media chip into the lines shown under its name. MediaChipStatus switches on
 * the kind of state; those still under way share Progress, and an upload goes through Transfer,
 * which adds bytes, speed and time left. Failures are announced as alerts, with a retry button
 * where the state allows another try.
 */
import { CheckIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { formatDurationText, ProgressBar } from '../../../design-system/index.ts'
import { byteSizeText, MediaChipAction } from '../../../features/attachments/index.ts'
import { MEDIA_FORMATS_LABEL } from '../../../features/uploads/index.ts'
import {
  DEFAULT_MAX_CONCURRENT_IMPORTS,
  IMPORT_FAILURE_MESSAGES,
} from '../../../features/video-import/server-import/index.ts'
import type { MediaChipState } from '../media/media-chip-state.ts'

/**
 * The keys match the failure values of a 'failed' state. The const assertion keeps the texts as
 * literal translation keys.
 */
const FAILURE_TEXTS = {
  'unsupported-type': 'chip.failed.unsupported_type',
  unreadable: 'chip.failed.unreadable',
  'too-large': 'chip.failed.too_large',
  retryable: 'chip.failed.retryable',
} as const

export function MediaChipStatus({
  state,
  onRetry,
}: {
  state: MediaChipState
  onRetry: () => void
}) {
  const { t, i18n } = useTranslation(['assistant'])
  // Import failure messages are looked up in the default namespace, not in 'assistant', hence the
  // second function.
  const { t: translate } = useTranslation()
  // Shared by two cases: a 'failed' state shows it only when the failure is 'retryable', an
  // 'import-failed' state for every failure.
  const retry = <MediaChipAction onClick={onRetry}>{t('chip.retry')}</MediaChipAction>
  switch (state.kind) {
    case 'starting':
      // The percentage goes into the text only; the bar is given no value.
      return <Progress text={t('chip.starting', { percent: state.percent })} />
    case 'uploading':
      return <Transfer {...state} />
    case 'importing':
      // Zero is shown as waiting, with no number in the text and no value for the bar.
      if (state.percent === 0) return <Progress text={t('chip.import_waiting')} />
      return (
        <Progress text={t('chip.importing', { percent: state.percent })} percent={state.percent} />
      )
    case 'done': {
      // Null stands for a fact that is not known and is filtered out. 1536 bytes and 65,000 ms
      // give "1.5 KB · 1:05"; with neither fact the plain text is used.
      const facts = [
        state.sizeBytes !== null && byteSizeText(state.sizeBytes, i18n.language),
        state.durationMs !== null && formatDurationText(state.durationMs / 1000),
      ]
        .filter(Boolean)
        .join(' · ')
      return (
        <p className="flex items-center gap-1">
          <CheckIcon aria-hidden className="size-3.5 shrink-0 text-success" />
          {facts ? t('chip.done_with_facts', { facts }) : t('chip.done')}
        </p>
      )
    }
    case 'failed':
      return (
        <>
          <p role="alert" className="text-error">
            {t(FAILURE_TEXTS[state.failure])}
          </p>
          {state.failure === 'retryable' && retry}
          {state.failure === 'unsupported-type' && (
            <p title={MEDIA_FORMATS_LABEL}>{t('chip.accepted_types')}</p>
          )}
        </>
      )
    case 'import-failed':
      return (
        <>
          <p role="alert" className="text-error">
            {translate(IMPORT_FAILURE_MESSAGES[state.failure], {
              maxConcurrent: DEFAULT_MAX_CONCURRENT_IMPORTS,
            })}
          </p>
          {retry}
        </>
      )
    case 'not-imported':
      return <p>{t('chip.not_imported')}</p>
  }
}

function Progress({ text, percent }: { text: string; percent?: number }) {
  const { t } = useTranslation('assistant')
  return (
    <>
      <p>{text}</p>
      <ProgressBar value={percent} aria-label={t('chip.progress_label')} />
    </>
  )
}

/**
 * Derived from the chip state, so a change to the upload fields there carries over to the time
 * estimate.
 */
type TransferFacts = Omit<Extract<MediaChipState, { kind: 'uploading' }>, 'kind' | 'percent'>

/**
 * Null means that no estimate is possible. Reconnecting is checked before the speed, so it is
 * named whatever rate was last measured, and the speed check keeps the division from running on
 * zero.
 */
export function useTimeLeftText({
  sentBytes,
  totalBytes,
  bytesPerSecond,
  isReconnecting,
}: TransferFacts): string | null {
  const { t } = useTranslation('assistant')
  if (isReconnecting) return t('chip.reconnecting')
  if (bytesPerSecond <= 0) return null
  // With 90 MB left at 1 MB/s this is 90 seconds, and 90 / 60 = 1.5 rounds to 2 minutes. With 2 MB
  // left it is 2 seconds, which reads as almost done.
  const seconds = (totalBytes - sentBytes) / bytesPerSecond
  if (seconds < 5) return t('chip.almost_done')
  if (seconds < 60) return t('chip.seconds_left', { count: Math.round(seconds) })
  return t('chip.minutes_left', { count: Math.round(seconds / 60) })
}

function Transfer({
  percent,
  sentBytes,
  totalBytes,
  bytesPerSecond,
  isReconnecting,
}: Extract<MediaChipState, { kind: 'uploading' }>) {
  const { t, i18n } = useTranslation('assistant')
  const sizeOf = (bytes: number) => byteSizeText(bytes, i18n.language)
  // Without a status the text falls back to the bare percentage. The speed below is left out while
  // reconnecting or when it is zero.
  const status = useTimeLeftText({ sentBytes, totalBytes, bytesPerSecond, isReconnecting })
  const sizes = { sent: sizeOf(sentBytes), total: sizeOf(totalBytes) }
  return (
    <>
      <Progress
        percent={percent}
        text={
          status ? t('chip.progress_with', { percent, status }) : t('chip.progress', { percent })
        }
      />
      <p>
        {bytesPerSecond > 0 && !isReconnecting
          ? t('chip.transfer_speed', { ...sizes, speed: sizeOf(bytesPerSecond) })
          : t('chip.transfer', sizes)}
      </p>
    </>
  )
}
