import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { matchesResultSearch } from '../../features/collection-results/index.ts'
import { ResultCard, ResultRows, ResultsScroller } from '../cards/index.ts'
import { EmptySearch, ResultsSearchField } from '../results/index.ts'
import { useSpokenResults } from '../screen/index.ts'
import type { WorkspaceOutputs } from './use-workspace-outputs.ts'

export function OutputsList({
  outputs: { results, selected, select },
}: {
  outputs: WorkspaceOutputs
}) {
  const { t } = useTranslation('collection_v2')
  const [search, setSearch] = useState('')
  const isSearching = search.trim() !== ''
  const { spokenResults, isReadingSpeech } = useSpokenResults(
    { edited: results, clips: [] },
    isSearching,
  )
  const matching = spokenResults.edited.filter((result) => matchesResultSearch(result, search))
  return (
    <nav aria-label={t('results.title')} className="flex min-h-0 flex-1 flex-col">
      <ResultsSearchField search={search} onSearch={setSearch} />
      <ResultsScroller>
        {isSearching && matching.length === 0 && (
          <EmptySearch
            query={search}
            isReadingSpeech={isReadingSpeech}
            onClear={() => setSearch('')}
          />
        )}
        <ResultRows
          results={matching}
          selectedId={selected?.id}
          renderCard={(result) => (
            <ResultCard
              result={result}
              isSelected={result.id === selected?.id}
              actions={[]}
              onSelect={() => select(result.id)}
            />
          )}
        />
      </ResultsScroller>
    </nav>
  )
}
