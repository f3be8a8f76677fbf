import { useMutation, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { DateTimePicker } from '../../design-system/date-time-picker/index.ts'
import { Button, showToast, useSingleTask } from '../../design-system/index.ts'
import { type RepublishablePublication, useDomain } from '../../foundation/api/index.ts'
import { calendarQueryKey, republishableQueryKey } from '../../foundation/live-events/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import {
  formatDateTime,
  isInFuture,
  PLATFORM_LABELS,
  type Refusal,
  refusalOfPost,
} from '../publications/index.ts'

export function RepublishRow({ publication }: { publication: RepublishablePublication }) {
  const { t } = useTranslation('shared', { keyPrefix: 'republish' })
  const locale = useAppLocale()
  const { id, title, platform, thumbnailPreview, failedAt } = publication
  // Undefined until the person chooses to schedule.
  const [time, setTime] = useState<string>()
  const [refusedTime, setRefusedTime] = useState<string>()
  const { isRunning, run } = useSingleTask()
  const { mutateAsync } = useRepublish(id, setTime)
  const republish = (at?: string) => void run(() => mutateAsync(at))
  const isPast = time !== undefined && time === refusedTime
  const schedule = (at: string) =>
    isInFuture(at) ? republish(new Date(at).toISOString()) : setRefusedTime(at)
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-2 py-3">
      <span className="size-14 shrink-0 overflow-hidden rounded-large bg-wash/8">
        {thumbnailPreview && (
          <img src={thumbnailPreview} alt="" className="size-full object-cover" />
        )}
      </span>
      <div className="min-w-40 flex-1">
        <p className="truncate text-body-2 font-semibold">{title || t('untitled')}</p>
        <p className="text-caption text-on-surface-muted">
          {PLATFORM_LABELS[platform]}
          {failedAt && ` · ${t('failed_at', { date: formatDateTime(failedAt, locale) })}`}
        </p>
      </div>
      {time === undefined ? (
        <div className="flex gap-2">
          <Button
            variant="tinted"
            intent="basic"
            size="sm"
            disabled={isRunning}
            onClick={() => setTime('')}
          >
            {t('schedule')}
          </Button>
          <Button size="sm" isLoading={isRunning} onClick={() => republish()}>
            {t('publish_now')}
          </Button>
        </div>
      ) : (
        // Apart from the buttons above, or a second press on the one would count for the other.
        <div key="time" className="flex items-center gap-2">
          <DateTimePicker
            value={time}
            onChange={setTime}
            aria-invalid={isPast}
            aria-label={t('schedule_placeholder')}
            placeholder={t('schedule_placeholder')}
            className="w-56"
          />
          <Button size="sm" disabled={!time} isLoading={isRunning} onClick={() => schedule(time)}>
            {t('schedule_confirm')}
          </Button>
        </div>
      )}
      {isPast && (
        <p role="alert" className="w-full text-right text-caption text-error">
          {t('time_past')}
        </p>
      )}
    </li>
  )
}

function useRepublish(id: string, onSuggestedTime: (time: string) => void) {
  const { t } = useTranslation('shared', { keyPrefix: 'republish' })
  const { domain } = useDomain()
  const cache = useQueryClient()
  const locale = useAppLocale()
  // One notice for each post: a success takes the place of an earlier failure.
  const toast = { id: `republish:${id}` }
  return useMutation({
    mutationFn: (scheduleAt: string | undefined) =>
      domain.getCalendarContext().republishPublication(id, scheduleAt),
    onSuccess: (_answer, scheduleAt) =>
      showToast(
        { status: 'success', title: t(scheduleAt ? 'scheduled_title' : 'published_title') },
        toast,
      ),
    onError: (error) => {
      const refusal = refusalOfPost(error)
      const name = failureNameOf(refusal)
      if (name === 'tiktok_limit') onSuggestedTime(refusal!.nextAvailableAt!)
      const date = formatDateTime(refusal?.nextAvailableAt, locale)
      const title = t(`errors.${name}_title`)
      const description = t(`errors.${name}_description`, { date })
      showToast({ status: 'error', title, description }, toast)
    },
    // The row stays busy until the list no longer holds it, so that it cannot be sent twice.
    onSettled: () => {
      void cache.invalidateQueries({ queryKey: calendarQueryKey })
      return cache.invalidateQueries({ queryKey: republishableQueryKey })
    },
  })
}

function failureNameOf(refusal: Refusal | undefined) {
  const { reason, nextAvailableAt } = refusal ?? {}
  if (reason === '409 TiktokDailyPostLimitReachedException' && nextAvailableAt)
    return 'tiktok_limit'
  if (reason === '400 SchedulePublicationNotRepublishableException') return 'not_republishable'
  return reason === '409 YoutubeUploadScopeMissingException' ? 'youtube_scope_missing' : 'generic'
}
