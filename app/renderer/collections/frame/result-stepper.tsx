import { ChevronLeftIcon, ChevronRightIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'

type ResultStepperProps = {
  results: readonly CollectionResult[]
  selected: CollectionResult | null
  onSelect: (id: string) => void
}

/** Steps through the results, round both ends. */
export function ResultStepper({ results, selected, onSelect }: ResultStepperProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const index = results.findIndex(({ id }) => id === selected?.id)
  const total = results.length
  if (index < 0 || total < 2) return null

  const step = (by: number) => onSelect(results.at((index + by) % total)!.id)
  const look = { size: 'sm', variant: 'ghost', className: 'size-8 min-w-8' } as const
  return (
    <div className="flex shrink-0 items-center">
      <IconButton {...look} aria-label={t('previous_result')} onClick={() => step(-1)}>
        <ChevronLeftIcon />
      </IconButton>
      <span className="min-w-8 text-center text-caption text-on-surface-muted tabular-nums">{`${index + 1}/${total}`}</span>
      <IconButton {...look} aria-label={t('next_result')} onClick={() => step(1)}>
        <ChevronRightIcon />
      </IconButton>
    </div>
  )
}
