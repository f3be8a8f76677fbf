/*
 * Holds the display pieces that the post dialog and the phone list share: the status pill, the
 * missing account message, the list of facts and the thumbnail. They draw from their props and
 * fetch nothing, so callers decide which copy of a post is shown.
 */
import { AtSignIcon, CalendarClockIcon, EyeIcon, FilmIcon, SendIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../design-system/index.ts'
import type {
  Publication,
  PublicationDetail,
  PublicationStatus,
} from '../../foundation/api/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { formatWeekdayTime, PLATFORM_LABELS } from '../publications/index.ts'

/**
 * `name` ends the translation key and `role` is the class behind the pill's colours: PENDING reads
 * `eventDialog.status.scheduled` in `role-alert`. StatusPill has no fallback, so a status without
 * an entry would throw while rendering.
 */
export const STATUS_LOOKS = {
  PENDING: { name: 'scheduled', role: 'role-alert' },
  PUBLISHING: { name: 'publishing', role: 'role-info' },
  SUCCEEDED: { name: 'published', role: 'role-success' },
  FAILED: { name: 'failed', role: 'role-error' },
  CANCELLED: { name: 'cancelled', role: 'role-neutral' },
} as const

/**
 * The values that have a translation; another value is shown as it came.
 */
const VISIBILITIES = ['public', 'private', 'unlisted', 'followers', 'friends'] as const

export function StatusPill({ status }: { status: PublicationStatus }) {
  const { t } = useTranslation('calendar')
  const { name, role } = STATUS_LOOKS[status]
  return (
    <span
      className={cn(
        'flex w-fit items-center gap-1.5 rounded-full bg-role-container px-2 py-0.5 text-caption font-medium text-on-role-container',
        role,
      )}
    >
      <span className="size-1.5 rounded-full bg-role" />
      {t(`eventDialog.status.${name}`)}
    </span>
  )
}

/** Tells which account a post still waits for. */
export function MissingAccount({ detail }: { detail: PublicationDetail | undefined }) {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  // The empty object allows destructuring before the detail has loaded. The message names the
  // account, so without an account name nothing is shown even when the reason matches.
  const { failedReason, accountName } = detail ?? {}
  if (failedReason !== 'SOCIAL_NETWORK_DISCONNECTED' || !accountName) return null
  return (
    <p className="role-error rounded-large bg-role-container px-3 py-2 text-body-2 wrap-anywhere text-on-role-container">
      {t('accountMissing', { account: accountName })}
    </p>
  )
}

export function PublicationFacts({
  event,
  accountName,
  className,
}: {
  event: Publication
  accountName?: string
  className?: string
}) {
  const { t } = useTranslation('calendar', { keyPrefix: 'eventDialog' })
  const locale = useAppLocale()
  // Comparing against the list narrows the post's value to a known key. "unlisted" is translated,
  // an unknown "members" appears unchanged, and a missing value becomes a dash.
  const visibility = VISIBILITIES.find((known) => known === event.visibility)
  // Each row is an icon, a label and a value. The label doubles as the React key, so two rows must
  // not share one.
  const facts = [
    [CalendarClockIcon, t('scheduledFor'), formatWeekdayTime(event.scheduleAt, locale)],
    [SendIcon, t('platform'), PLATFORM_LABELS[event.platform]],
    [AtSignIcon, t('account'), accountName || '—'],
    [
      EyeIcon,
      t('visibility'),
      visibility ? t(`visibilities.${visibility}`) : event.visibility || '—',
    ],
  ] as const
  return (
    <dl className={cn('grid gap-3', className)}>
      {facts.map(([Drawing, label, value]) => (
        <div key={label} className="relative min-w-0 pl-7">
          <dt className="text-caption text-on-surface-muted">
            <Drawing aria-hidden className="absolute top-2.5 left-0 size-4" />
            {label}
          </dt>
          <dd className="text-body-2 font-medium wrap-anywhere">{value}</dd>
        </div>
      ))}
    </dl>
  )
}

/**
 * Without an address a film icon takes the picture's place, and `className` is then ignored
 * because it shapes the image alone.
 */
export function Thumbnail({ url, className }: { url: string | undefined; className?: string }) {
  if (!url) return <FilmIcon aria-hidden className="m-auto size-6 text-on-surface-muted" />
  return <img src={url} alt="" className={cn('size-full object-cover', className)} />
}
