/*
 * Lists the credit history page by page, with a button that fetches the next page while there is
 * one. Failure, loading and emptiness are settled first; then the loaded pages are joined and each
 * entry goes to a row. The row works out its wording, link and sign from the entry, and onLeave
 * travels through it to the collection link.
 */
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { Button, cn, Skeleton } from '../../design-system/index.ts'
import {
  formatCreditDate,
  formatCreditNumber,
  useCreditHistory,
  useCreditSourceLabel,
} from '../../features/credits/index.ts'
import type { CreditHistoryEntry } from '../../foundation/api/index.ts'
import { appPath, useAppLocale } from '../../foundation/locale/index.ts'

/** `onLeave` is called when a link to a collection is followed. */
export function CreditHistoryList({ onLeave }: { onLeave?: () => void }) {
  const { t } = useTranslation('credits')
  const { data, isError, hasNextPage, isFetchingNextPage, fetchNextPage } = useCreditHistory()
  // Tested before data: a failed first load has no data either, and would otherwise stay a
  // skeleton.
  if (isError) return <p role="status">{t('history.failed')}</p>
  if (!data) return <Skeleton className="h-16" />
  // Two pages of 20 and 5 entries become 25 rows. Keys are places in this joined list, so a page
  // added at the end leaves the earlier keys as they were.
  const entries = data.pages.flatMap(({ items }) => items)
  if (entries.length === 0) return <p>{t('history.empty')}</p>
  return (
    <div className="flex flex-col gap-3">
      <ul className="divide-y divide-outline">
        {entries.map((entry, place) => (
          <CreditHistoryRow key={place} entry={entry} onLeave={onLeave} />
        ))}
      </ul>
      {hasNextPage && (
        <Button
          variant="tinted"
          intent="basic"
          size="sm"
          className="self-start"
          isLoading={isFetchingNextPage}
          onClick={() => void fetchNextPage()}
        >
          {t('history.show_more')}
        </Button>
      )}
    </div>
  )
}

function CreditHistoryRow({ entry, onLeave }: { entry: CreditHistoryEntry; onLeave?: () => void }) {
  const { t } = useTranslation('credits')
  const locale = useAppLocale()
  const sourceLabel = useCreditSourceLabel()
  const { collectionId, revokedAt } = entry
  // The type alone decides the sign: a CHARGE of 5 credits reads −5, an entry of another type +5.
  const isCharge = entry.type === 'CHARGE'
  // Becomes the link text when the entry has a collection; revokedAt is looked at only when it has
  // none.
  const what = isCharge ? t('history.charge') : sourceLabel(entry.source)
  return (
    <li className="flex items-baseline gap-3 py-2 text-body-2 text-on-surface tabular-nums">
      <span className="w-24 shrink-0 text-on-surface-muted">
        {formatCreditDate(entry.at, locale)}
      </span>
      <span className="min-w-0 flex-1">
        {collectionId && (
          <Link
            to={appPath('collection', { collectionId }, locale)}
            onClick={onLeave}
            className="focus-ring rounded-medium underline decoration-outline-high underline-offset-4 hover:decoration-current"
          >
            {what}
          </Link>
        )}
        {!collectionId && (revokedAt ? t('history.revoked', { what }) : what)}
      </span>
      <span className={cn('font-medium', isCharge && 'text-on-surface-muted')}>
        {isCharge ? '−' : '+'}
        {formatCreditNumber(entry.credits, locale)}
      </span>
    </li>
  )
}
