import { CheckIcon, PlayIcon } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'

import { Badge, CompactButton, formatClock } from '../../design-system/index.ts'
import type { HighlightMoment } from '../../foundation/api/index.ts'
import { RowMenu } from '../cards/index.ts'
import { momentTier } from './moment-rules.ts'

const TIER_INTENTS = { top: 'success', good: 'main', fair: 'neutral' } as const

type MomentCardProps = {
  moment: HighlightMoment
  isUsed: boolean
  isCreating: boolean
  blockedReason: string | undefined
  onUse: () => void
  onWatch?: () => void
  onDelete?: () => void
}

export function MomentCard({
  moment,
  isUsed,
  isCreating,
  blockedReason,
  onUse,
  onWatch,
  onDelete,
}: MomentCardProps) {
  const { t } = useTranslation('collection_v2')
  const titleId = useId()
  const buttonId = useId()
  const name = moment.title ?? t('moments.untitled', { time: formatClock(moment.startMs / 1000) })
  return (
    <article
      aria-label={name}
      className="flex flex-col gap-2 rounded-extra-large border border-outline bg-surface p-3"
    >
      <div className="flex items-center gap-2">
        <h3 id={titleId} title={name} className="min-w-0 flex-1 truncate text-body-2 font-semibold">
          {name}
        </h3>
        {onDelete && (
          <RowMenu
            size="xs"
            triggerClassName="-m-1"
            ariaLabel={t('results.row_menu', { name })}
            items={[{ label: t('moments.delete'), onSelect: onDelete, isDanger: true }]}
          />
        )}
      </div>
      <MomentFacts moment={moment} />
      {moment.why && (
        <p className="line-clamp-2 text-caption text-on-surface-muted">{moment.why}</p>
      )}
      <div className="mt-0.5 flex gap-1.5">
        <CompactButton
          id={buttonId}
          aria-labelledby={`${buttonId} ${titleId}`}
          tone={isUsed ? 'success' : 'primary'}
          disabled={isUsed || isCreating || blockedReason !== undefined}
          title={isUsed ? t('moments.used_hint') : blockedReason}
          className={isUsed ? 'disabled:opacity-100' : undefined}
          onClick={onUse}
        >
          {isUsed && <CheckIcon aria-hidden />}
          {t(isUsed ? 'moments.used' : isCreating ? 'moments.creating' : 'moments.use')}
        </CompactButton>
        {onWatch && (
          <CompactButton
            tone="ghost"
            aria-label={t('moments.watch_label', { name })}
            onClick={onWatch}
          >
            <PlayIcon aria-hidden />
            {t('moments.watch')}
          </CompactButton>
        )}
      </div>
    </article>
  )
}

function MomentFacts({
  moment: { startMs, endMs, score, origin, label },
}: {
  moment: HighlightMoment
}) {
  const { t } = useTranslation('collection_v2')
  const [start, end, length] = [startMs, endMs, endMs - startMs].map((ms) => formatClock(ms / 1000))
  const tier = momentTier(score)
  return (
    <div className="flex flex-wrap items-center gap-x-2 gap-y-1 text-caption text-on-surface-muted tabular-nums">
      <span>{`${start}–${end} · ${length}`}</span>
      {origin === 'CUSTOM' && (
        <span className="font-semibold text-on-surface">{t('results.badge.yours')}</span>
      )}
      {tier && (
        <Badge size="sm" variant="tinted" intent={TIER_INTENTS[tier]}>
          {t(`moments.tier.${tier}`)}
        </Badge>
      )}
      {label && (
        <Badge
          size="sm"
          variant="outline"
          intent="basic"
          className="max-w-full border-outline font-medium"
        >
          <span className="truncate">{label}</span>
        </Badge>
      )}
    </div>
  )
}
