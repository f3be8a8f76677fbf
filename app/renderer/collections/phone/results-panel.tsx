import { useTranslation } from 'react-i18next'

import { useClipsStudio } from '../../clip-tools/studio/index.ts'
import { CompactButton } from '../../design-system/index.ts'
import { sortClipResults } from '../../features/collection-results/index.ts'
import { ResultCard } from '../cards/index.ts'
import { useWhySummary, WhySummary } from '../results/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

/** The results as a strip; their actions run in the full list. */
export function ResultsPanel({
  screen,
  onSeeAll,
}: {
  screen: CollectionScreen
  onSeeAll: () => void
}) {
  const { t } = useTranslation('collection_v2')
  const studio = useClipsStudio()
  const why = useWhySummary(screen)
  const { edited, clips } = screen.keptResults
  const rows = [...edited, ...sortClipResults(clips, screen.clipSort, screen.touchedIds)]
  return (
    <section className="flex flex-col gap-2 py-2">
      <header className="flex flex-wrap items-center px-3">
        <h2 className="mr-auto text-body-2 font-semibold">
          {t('results.count', { count: rows.length })}
        </h2>
        {why.canReopen && (
          <CompactButton tone="ghost" onClick={why.reopen}>
            {t('why.reopen')}
          </CompactButton>
        )}
        {screen.offersClips && studio?.canCreate && (
          <CompactButton
            tone="ghost"
            onClick={studio.openCreate}
          >{`+ ${t('results.create_clip')}`}</CompactButton>
        )}
        <CompactButton tone="ghost" onClick={onSeeAll}>
          {t('mobile.see_all')}
        </CompactButton>
      </header>
      <div className="flex gap-2 overflow-x-auto px-3 [scrollbar-width:none] *:w-64 *:shrink-0">
        {rows.map((result) => (
          <ResultCard
            key={result.id}
            result={result}
            isSelected={result.id === screen.selected?.id}
            onSelect={() => screen.select(result.id)}
            onAction={onSeeAll}
          />
        ))}
      </div>
      {why.isShown && <WhySummary results={screen.results} onDismiss={why.dismiss} />}
    </section>
  )
}
