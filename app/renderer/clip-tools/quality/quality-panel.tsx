/*
 * Shows the service's analysis of one result: the total score in a ring with its verdict, then a
 * row for each check that has a score. The report hook supplies the rows and the total; with no
 * rows, one line of text says whether the report is loading or empty. Each row turns its advice
 * code into a translation key and passes itself on to a badge, which picks wording and colour.
 */
import { useTranslation } from 'react-i18next'

import { cn, Spinner } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { type QualityRow, qualityVerdict, useQualityReport } from './quality-report.ts'
import { ScoreRing } from './score-ring.tsx'

const BADGE_COLOURS = {
  good: 'bg-success-container text-on-success-container',
  fair: 'bg-alert-container text-on-alert-container',
  poor: 'bg-error-container text-on-error-container',
}

/**
 * Rows decide what shows, not the loading flag: a total without rows still ends in the empty text.
 */
export function QualityPanel({ result }: { result: CollectionResult }) {
  const { t } = useTranslation('collection_v2')
  const { isLoading, rows, score } = useQualityReport(result)
  if (rows.length === 0) {
    return (
      <p className="flex flex-1 items-center justify-center gap-2 p-6 text-center text-body-2 text-on-surface-muted">
        {isLoading && <Spinner size="sm" />}
        {t(isLoading ? 'quality.loading' : 'quality.empty')}
      </p>
    )
  }
  return (
    <div className="scrollbar-thin scroll-column min-h-0 flex-1">
      {score !== null && (
        <div className="flex items-center gap-4 py-5">
          <ScoreRing
            role="img"
            aria-label={t('quality.score', { score })}
            score={score}
            className="size-16 text-headline-2"
          />
          <div>
            <p className="text-headline-2">{t(`quality.verdict.${qualityVerdict(score)}`)}</p>
            <p className="text-body-2 text-on-surface-muted">{t('quality.covers')}</p>
          </div>
        </div>
      )}
      <ul>
        {rows.map((row) => (
          <CheckRow key={row.check} row={row} />
        ))}
      </ul>
    </div>
  )
}

/**
 * The dot in an advice code becomes an underscore because i18next reads a dot as a step into
 * nested keys: "light.dark" is looked up as "light_dark". An unknown code leaves the row with its
 * title and badge only.
 */
function CheckRow({ row }: { row: QualityRow }) {
  const { t, i18n } = useTranslation('collection_v2')
  const oneDecimal = { minimumFractionDigits: 1, maximumFractionDigits: 1 }
  // The service may name an issue that has no text here yet.
  const advice = t(`quality.advice.${row.advice.replace('.', '_')}`, {
    defaultValue: '',
    seconds: row.seconds.toLocaleString(i18n.language, oneDecimal),
  })
  const hasAdvice = i18n.exists(`collection_v2:quality.advice.${row.advice.replace('.', '_')}`)
  return (
    <li className="border-t border-outline py-3">
      <div className="flex items-center justify-between gap-3">
        <h3 className="text-body-2 font-semibold">{t(`quality.checks.${row.check}`)}</h3>
        <QualityScoreBadge row={row} />
      </div>
      {hasAdvice && <p className="mt-1 text-body-2 text-on-surface-muted">{advice}</p>}
    </li>
  )
}

/**
 * Hook and script show tenths, so 85 reads as 9 and 84 as 8, coloured by the full score. The
 * recording checks show a word chosen by their advice: light at 40 with an issue is "improvable"
 * in the fair colour, and the poor colour is never used for them.
 */
function QualityScoreBadge({ row: { check, score, advice } }: { row: QualityRow }) {
  const { t } = useTranslation('collection_v2')
  const isScored = check === 'hook' || check === 'script'
  const status = advice === 'good' ? 'good' : 'improvable'
  const verdict = isScored ? qualityVerdict(score) : status === 'good' ? 'good' : 'fair'
  return (
    <span
      className={cn(
        'rounded-full px-2 py-0.5 text-caption-highlight tabular-nums',
        BADGE_COLOURS[verdict],
      )}
    >
      {isScored
        ? t('quality.tenths', { score: Math.round(score / 10) })
        : t(`quality.status_${status}`)}
    </span>
  )
}
