/*
 * Draws one result as a selectable card with a thumbnail, a title, a line of facts and, when
 * allowed, a menu of actions. The result's status drives the look: busy results get a dashed
 * border and no menu, failed ones a tinted ground and a menu even when unselected. Selection is
 * owned by the caller; the card itself keeps only whether its menu is open.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, formatClock } from '../../design-system/index.ts'
import {
  type CollectionResult,
  isBusyResult,
  isReadyResult,
} from '../../features/collection-results/index.ts'
import { ResultScoreBadge } from './result-score-badge.tsx'
import { ResultThumbnail } from './result-thumbnail.tsx'
import { RowMenu } from './row-menu.tsx'

export type ResultAction = 'download' | 'delete'

const ALL_ACTIONS: readonly ResultAction[] = ['download', 'delete']

/**
 * Ready has no entry because the facts line writes no status for it. Queued has no colour of its
 * own, as the whole card is dimmed instead.
 */
const STATUS_LOOKS = {
  new: 'font-bold text-main',
  generating: 'font-bold text-main',
  queued: '',
  rendering: 'font-bold text-main',
  downloaded: 'font-bold text-success',
  failed: 'font-bold text-error',
}

export type ResultCardProps = {
  result: CollectionResult
  isSelected: boolean
  /** Says where in the source video the result begins. */
  showsMinute?: boolean
  /** Another one is called the same. */
  showsShape?: boolean
  actions?: readonly ResultAction[]
  onSelect: () => void
  onAction?: (action: ResultAction) => void
}

export function ResultCard({
  result,
  isSelected,
  actions = ALL_ACTIONS,
  ...props
}: ResultCardProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  const [isMenuOpen, setMenuOpen] = useState(false)
  // An empty title also falls back to the untitled text for the result's kind, and the menu's
  // label uses the same name.
  const title = result.title || t(`untitled.${result.kind}`)
  const isBusy = isBusyResult(result)
  const hasFailed = result.status === 'failed'
  // An open menu keeps itself mounted, so it doesn't vanish when the selection moves to another
  // card. Being busy or having no actions overrides that and removes it.
  const hasMenu = actions.length > 0 && !isBusy && (isSelected || hasFailed || isMenuOpen)
  // The menu is a sibling of the card's button, not a child, because HTML doesn't allow one button
  // inside another and a click on the menu must not select the card.
  return (
    <div className={cn('relative', result.status === 'queued' && 'opacity-55')}>
      <button
        type="button"
        aria-current={isSelected}
        aria-busy={isBusy}
        onClick={props.onSelect}
        className={cn(
          'focus-ring relative flex h-20 w-full items-center gap-3 overflow-hidden rounded-extra-large border border-transparent px-2 text-left transition-colors duration-150',
          isSelected ? 'bg-main-container' : hasFailed ? 'bg-error/6' : 'hover:bg-wash/5',
          isBusy && 'cursor-wait border-dashed border-outline-field',
        )}
      >
        <ResultThumbnail result={result} size="card" />
        <span className="flex min-w-0 flex-1 flex-col gap-1">
          <span
            title={title}
            className={cn('truncate text-body-2 font-semibold', hasMenu && 'pr-6')}
          >
            {title}
          </span>
          <ResultFacts result={result} {...props} />
        </span>
        {result.progress !== null && (
          <span
            className="absolute bottom-0 left-0 h-0.5 bg-main"
            style={{ width: `${result.progress}%` }}
          />
        )}
      </button>
      {hasMenu && (
        <RowMenu
          size="xs"
          ariaLabel={t('row_menu', { name: title })}
          triggerClassName="absolute top-4 right-2"
          onOpenChange={setMenuOpen}
          items={actions.map((action) => ({
            label: t(`menu.${action}`),
            isDanger: action === 'delete',
            onSelect: () => props.onAction?.(action),
          }))}
        />
      )}
    </div>
  )
}

/**
 * Squareness is checked first, so a square result gives 1:1 whatever its orientation says. What is
 * neither square nor vertical counts as 16:9.
 */
const shapeOf = ({ isSquare, orientation }: CollectionResult): string =>
  isSquare ? '1:1' : orientation === 'vertical' ? '9:16' : '16:9'

type ResultFactsProps = Pick<ResultCardProps, 'result' | 'showsMinute' | 'showsShape'>

function ResultFacts({ result, showsMinute, showsShape = false }: ResultFactsProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  const { kind, status, progress, durationSeconds, sourceRange } = result
  // This prefix is printed together with the duration, so a result that is busy or has no known
  // duration shows no start time either.
  const minute = showsMinute && sourceRange ? `${formatClock(sourceRange.start)} · ` : ''
  // Score and duration are compared with null, so a value of 0 is still shown. A score also needs
  // a ready result, and a percentage appears only while generating with known progress; otherwise
  // the plain status text stands.
  return (
    <span className="flex items-center gap-2.5 text-caption whitespace-nowrap text-on-surface-muted tabular-nums">
      {result.score !== null && isReadyResult(result) && <ResultScoreBadge result={result} />}
      {durationSeconds !== null && !isBusyResult(result) && (
        <span>{minute + formatClock(durationSeconds)}</span>
      )}
      {showsShape && <span>{shapeOf(result)}</span>}
      {kind !== 'clip' && !result.isOrientationPending && (
        <span className="truncate">{t(`excerpt.${kind}`)}</span>
      )}
      {result.isCustom && <span className="font-semibold text-on-surface">{t('badge.yours')}</span>}
      {status !== 'ready' && (
        <span className={STATUS_LOOKS[status]}>
          {status === 'generating' && progress !== null
            ? t('status.generating_progress', { progress })
            : t(`status.${status}`)}
        </span>
      )}
    </span>
  )
}
