/*
 * Shows a result's score in one of two ways: a coloured number for edited results, or an icon with
 * a number for the others. Both carry a spoken label, since the bare number says little.
 */
import { useTranslation } from 'react-i18next'

import { cn, isHighViralityScore, ViralityScoreIcon } from '../../design-system/index.ts'
import { type CollectionResult, isEditedResult } from '../../features/collection-results/index.ts'

export function ResultScoreBadge({ result }: { result: CollectionResult }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.badge' })
  const score = result.score ?? 0
  if (isEditedResult(result)) {
    // Both limits are inclusive: 80 is success, 79 and 50 are alert, 49 is error.
    const band = score >= 80 ? 'text-success' : score >= 50 ? 'text-alert' : 'text-error'
    return (
      <span role="img" aria-label={t('score', { score })} className={cn('font-bold', band)}>
        {score}
      </span>
    )
  }
  // One threshold decides both the icon and the gradient, so they can't disagree.
  const isHigh = isHighViralityScore(score)
  return (
    <span
      role="img"
      aria-label={t('virality', { score })}
      className="flex shrink-0 items-center gap-1 font-bold"
    >
      <ViralityScoreIcon isHighScore={isHigh} className="size-3.5" />
      {/* The brand's pale ends cannot be read on a light ground. */}
      <span
        className={
          isHigh
            ? 'bg-linear-100 from-main to-accent bg-clip-text text-transparent dark:bg-main-gradient'
            : 'text-main'
        }
      >
        {score}
      </span>
    </span>
  )
}
