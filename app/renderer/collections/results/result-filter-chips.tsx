/*
 * Draws the filter chips for the clips and the sort menu beside them. It keeps no state: the
 * chosen filter and order come in as props, and clicks report back through onChange and onSort. A
 * filter is a plain string, either all, mine or a tag, the same values that filterByTag tells
 * apart. Whether there are chips also decides the form of the sort menu.
 */
import { ArrowDownUpIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  CompactButton,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuTrigger,
} from '../../design-system/index.ts'
import type { ClipSort } from '../../features/collection-results/index.ts'
import type { TagChip } from './clip-filters.ts'

type SortProps = {
  sort: ClipSort
  /** The first is that of the list itself. */
  sorts: readonly ClipSort[]
  onSort: (sort: ClipSort) => void
}

type ResultFilterChipsProps = SortProps & {
  value: string
  tags: readonly TagChip[]
  allCount: number
  mineCount: number
  onChange: (filter: string) => void
}

export function ResultFilterChips({
  value,
  tags,
  allCount,
  mineCount,
  onChange,
  ...sorting
}: ResultFilterChipsProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.filter' })
  // The chip for all is offered only when there is something to switch to. With mineCount 0 and no
  // tags no chip is left, and the sort menu shows its label instead of the icon alone.
  const hasChips = mineCount > 0 || tags.length > 0
  // Clicking a pressed chip reports the same filter again and doesn't clear it; the way back is
  // the chip for all. The filter is the React key too, so it has to differ from chip to chip.
  const chipOf = (filter: string, label: string) => (
    <CompactButton
      key={filter}
      tone="ghost"
      aria-pressed={value === filter}
      className="max-w-full rounded-full px-2 tabular-nums aria-pressed:bg-wash/8 aria-pressed:text-on-surface"
      onClick={() => onChange(filter)}
    >
      <span className="truncate">{label}</span>
    </CompactButton>
  )
  // Up to a container width of 20.5rem the chips, if there are any, are ordered after the sort
  // menu and ask for a full line of their own.
  return (
    <>
      <div
        className={cn(
          'flex min-w-0 flex-1 flex-wrap justify-end gap-0.5',
          hasChips &&
            '@max-[20.5rem]:order-last @max-[20.5rem]:basis-full @max-[20.5rem]:justify-start',
        )}
      >
        {hasChips && chipOf('all', t('all', { count: allCount }))}
        {mineCount > 0 && chipOf('mine', t('mine', { count: mineCount }))}
        {tags.map(({ tag, count }) => chipOf(tag, `${tag} · ${count}`))}
      </div>
      <SortMenu {...sorting} showsLabel={!hasChips} />
    </>
  )
}

function SortMenu({ sort, sorts, onSort, showsLabel }: SortProps & { showsLabel: boolean }) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results.sort' })
  // Stays in the accessible name even when the visible text is dropped beside chips. The trigger
  // is also coloured once the order differs from the first of sorts, so the icon alone still shows
  // that.
  const label = t(`short.${sort}`)
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger asChild>
        <CompactButton
          tone="ghost"
          aria-label={t('open', { sort: label })}
          className={cn(
            !showsLabel && 'w-7 px-0 @max-[20.5rem]:ml-auto',
            sort !== sorts[0] && 'bg-main-container text-on-main-container',
          )}
        >
          <ArrowDownUpIcon aria-hidden />
          {showsLabel && label}
        </CompactButton>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end" className="min-w-48">
        <DropdownMenuLabel>{t('title')}</DropdownMenuLabel>
        <DropdownMenuRadioGroup value={sort} onValueChange={(next) => onSort(next as ClipSort)}>
          {sorts.map((key) => (
            <DropdownMenuRadioItem key={key} value={key}>
              {t(`options.${key}`)}
            </DropdownMenuRadioItem>
          ))}
        </DropdownMenuRadioGroup>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
