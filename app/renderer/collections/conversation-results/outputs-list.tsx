import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ResultCard, ResultRows, ResultsScroller } from '../cards/index.ts'
import { EmptySearch, ResultsSearchField } from '../results/index.ts'
import type { WorkspaceOutputs } from './use-workspace-outputs.ts'

export function OutputsList({
  outputs: { results, selected, select },
}: {
  outputs: WorkspaceOutputs
}) {
  const { t } = useTranslation('collection_v2')
  const [search, setSearch] = useState('')
  const query = search.trim().toLocaleLowerCase()
  const matching = results.filter(({ title }) => title.toLocaleLowerCase().includes(query))
  return (
    <nav aria-label={t('results.title')} className="flex min-h-0 flex-1 flex-col">
      <ResultsSearchField search={search} onSearch={setSearch} />
      <ResultsScroller>
        {query && matching.length === 0 && (
          <EmptySearch query={search} onClear={() => setSearch('')} />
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
