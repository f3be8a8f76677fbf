import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import type { ChatProject } from '../../assistant/conversation/index.ts'
import {
  type ClipSort,
  clipSortsFor,
  collectionOffersClips,
  type CollectionResult,
  findResultById,
} from '../../features/collection-results/index.ts'
import type { ProjectSummary } from '../../foundation/api/index.ts'
import { useAppLocale } from '../../foundation/locale/index.ts'
import { editorHref } from './editor-href.ts'
import type { LoadedCollection } from './use-collection-load.ts'
import { useCollectionPolling } from './use-collection-polling.ts'
import { useCollectionResults } from './use-collection-results.ts'
import { usePageActions } from './use-page-actions.ts'
import { useRefreshOnRuns } from './use-refresh-on-runs.ts'
import { useResultSelection } from './use-result-selection.ts'
import { useResultTools } from './use-result-tools.ts'
import { useSpokenResults } from './use-spoken-results.ts'

export type CollectionScreen = ReturnType<typeof useCollectionScreen>

/** Everything that a collection's page shows and can do, on a wide window and on a narrow one. */
export function useCollectionScreen(initial: LoadedCollection) {
  const { t } = useTranslation('collection_v2')
  const locale = useAppLocale()
  const polled = useCollectionPolling(initial)
  const { collection, projects } = polled
  useRefreshOnRuns(collection)

  const rows = useCollectionResults(polled)
  const { selected, touchedIds, ...selection } = useResultSelection(rows.keptResults)
  const { closeToolUnlessItServes, ...tools } = useResultTools(polled, rows.results, selected)
  const [search, setSearch] = useState('')
  /** "all", "mine" or a tag. */
  const [clipFilter, setClipFilter] = useState('all')
  const [chosenSort, setClipSort] = useState<ClipSort>()
  const clipSorts = clipSortsFor(rows.results.clips)
  const clipSort = chosenSort ?? clipSorts[0]!

  function select(id: string, options?: { keepsOrder: boolean }): void {
    selection.select(id, options)
    const result = findResultById(rows.results, id)
    if (result) closeToolUnlessItServes(result)
  }

  const { spokenResults, isReadingSpeech } = useSpokenResults(
    rows.keptResults,
    search.trim() !== '' || clipSort === 'video',
  )
  const projectId = selected?.editorProjectId ?? selected?.projectId
  const project = projects.find(({ id }) => id === projectId)
  return {
    collection,
    ...rows,
    keptResults: spokenResults,
    isReadingSpeech,
    ...tools,
    ...usePageActions(polled, { selected, select }),
    offersClips: collectionOffersClips(rows.results),
    selected,
    select,
    touchedIds,
    search,
    setSearch,
    clipFilter,
    setClipFilter,
    clipSort,
    clipSorts,
    setClipSort,
    editorHref: projectId ? editorHref(projectId, collection.id, locale) : null,
    chatProject:
      project && selected ? chatProjectOf(project, selected, t('header.untitled')) : null,
  }
}

function chatProjectOf(
  project: ProjectSummary,
  { kind }: CollectionResult,
  untitled: string,
): ChatProject {
  return {
    projectId: project.id,
    kind: kind === 'clip' ? 'clip' : 'video',
    title: project.name || untitled,
    revision: project.headRevision,
  }
}
