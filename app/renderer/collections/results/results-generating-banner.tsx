/*
 * Tells how many of the collection's results are ready, as a line of text and as a bar. Nothing is
 * stored: each render counts the rows again, so the progress moves as the results passed in
 * change. The button to cancel needs a run id and is left out without one.
 */
import { useTranslation } from 'react-i18next'

import { ProgressBar } from '../../design-system/index.ts'
import {
  allResultsOf,
  type CollectionResults,
  isBusyResult,
} from '../../features/collection-results/index.ts'
import { CollectionCancelRunButton } from '../waiting/index.ts'

type ResultsGeneratingBannerProps = {
  results: CollectionResults
  collectionId: string
  runId: string | null
}

export function ResultsGeneratingBanner({
  results,
  collectionId,
  runId,
}: ResultsGeneratingBannerProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.generating' })
  const rows = allResultsOf(results)
  const total = rows.length
  // Ready is whatever isBusyResult denies. With 3 of 8 ready the bar gets 37.5 rounded to 38; with
  // no rows it gets 0, which also avoids a division by zero.
  const ready = rows.filter((row) => !isBusyResult(row)).length
  return (
    <section className="mx-3 mb-1 flex shrink-0 flex-col gap-2 rounded-extra-large border border-outline bg-surface p-3">
      <div className="-mr-1.5 flex items-center justify-between gap-1">
        <h2 className="text-small font-bold text-main">{t('title')}</h2>
        {runId && <CollectionCancelRunButton runId={runId} collectionId={collectionId} />}
      </div>
      <p className="text-caption text-on-surface-muted tabular-nums">
        {total > 0 ? t('body', { ready, total }) : t('body_empty')}
      </p>
      <ProgressBar
        aria-label={t('title')}
        className="h-1"
        value={total > 0 ? Math.round((ready / total) * 100) : 0}
      />
    </section>
  )
}
