/*
 * Lays out the side list of a collection's results, from the header and the search down to the
 * groups and the moments. The screen holds the shared state, and useResultsList derives from it
 * the list that the collapsed column, the clip controls and the groups read. Search text, filter
 * and order go back through the screen's setters, so a change comes round again as new props and
 * not through state kept here.
 */
import { InfoIcon, PanelLeftCloseIcon, PlusIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn, CompactButton, IconButton } from '../../design-system/index.ts'
import { allResultsOf } from '../../features/collection-results/index.ts'
import { ResultsScroller } from '../cards/index.ts'
import { MomentsSection } from '../moments/index.ts'
import type { CollectionScreen } from '../screen/index.ts'
import { CollapsedResultsRail } from './collapsed-results-rail.tsx'
import { ResultFilterChips } from './result-filter-chips.tsx'
import { ResultGroups } from './result-groups.tsx'
import { ResultsGeneratingBanner } from './results-generating-banner.tsx'
import { EmptySearch, ResultsSearchField } from './results-search.tsx'
import { type ResultsList, useResultsList } from './use-results-list.ts'
import { useWhySummary, WhySummary } from './why-summary.tsx'

type ResultsRailProps = {
  screen: CollectionScreen
  /** Fills a frame that has a header of its own. */
  isSheet?: boolean
  /**
   * Handed to the groups, which call it when a result is picked there; the collapsed column
   * doesn't receive it.
   */
  onPicked?: () => void
}

export function ResultsRail({ screen, isSheet = false, onPicked }: ResultsRailProps) {
  const { t } = useTranslation('collection_v2')
  const { collection, results, search, setSearch, layout } = screen
  // Both hooks have to stand before the early return below, because React needs the same hooks in
  // the same order whether the rail is collapsed or open.
  const list = useResultsList(screen)
  const why = useWhySummary(screen)
  // A sheet ignores the collapsed flag, as it also lacks the header with the button that sets it.
  // In the collapsed column edited results come before clips, as they do in the groups, but
  // earlier clips aren't set apart.
  if (layout.isResultsCollapsed && !isSheet) {
    return <CollapsedResultsRail screen={screen} results={[...list.edited, ...list.clips]} />
  }
  // The header counts the screen's results, not the rows of the list, so the two numbers may
  // differ. During a search MomentsSection stays mounted and is only told to hide; the text is
  // trimmed for that, so blanks alone don't hide it.
  return (
    <nav
      aria-label={t('results.title')}
      className={cn(
        'flex h-full min-h-0 flex-col',
        !isSheet && 'w-80 shrink-0 border-r border-outline',
      )}
    >
      {!isSheet && (
        <header className="flex h-12 shrink-0 items-center justify-between pr-3 pl-5 text-body-2 font-semibold">
          {t('results.count', { count: allResultsOf(results).length })}
          <IconButton
            size="sm"
            variant="ghost"
            aria-label={t('results.collapse')}
            onClick={layout.toggleResults}
          >
            <PanelLeftCloseIcon />
          </IconButton>
        </header>
      )}
      {why.canReopen && (
        <CompactButton
          tone="ghost"
          title={t('why.title')}
          className="mx-3 self-start px-2"
          onClick={why.reopen}
        >
          <InfoIcon aria-hidden />
          {t('why.reopen')}
        </CompactButton>
      )}
      {why.isShown && <WhySummary results={results} onDismiss={why.dismiss} />}
      {collection.status === 'BUILDING' && (
        <ResultsGeneratingBanner
          results={results}
          collectionId={collection.id}
          runId={collection.activeRunId}
        />
      )}
      <ResultsSearchField
        search={search}
        onSearch={setSearch}
        filters={screen.offersClips && <ClipControls screen={screen} list={list} />}
      />
      <ResultsScroller>
        {list.isSearchEmpty && (
          <EmptySearch
            query={search}
            isReadingSpeech={screen.isReadingSpeech}
            onClear={() => setSearch('')}
          />
        )}
        <ResultGroups screen={screen} list={list} onPicked={onPicked} />
        {screen.offersClips && (
          <MomentsSection
            collectionId={collection.id}
            clips={results.clips}
            isHidden={search.trim() !== ''}
          />
        )}
      </ResultsScroller>
    </nav>
  )
}

/**
 * Fills the filters slot of the search field, and only where the screen offers clips. Without a
 * createClip the button is left out altogether, unlike in the empty state of the groups. The chips
 * are spread first, so the order and the handlers named after them win over a key of the same
 * name.
 */
function ClipControls({ screen, list }: { screen: CollectionScreen; list: ResultsList }) {
  const { t } = useTranslation('collection_v2')
  return (
    <>
      {list.createClip && (
        <CompactButton tone="ghost" className="gap-1 px-2" onClick={list.createClip}>
          <PlusIcon aria-hidden />
          {t('results.create_clip')}
        </CompactButton>
      )}
      <ResultFilterChips
        {...list.chips}
        sort={screen.clipSort}
        sorts={screen.clipSorts}
        onChange={screen.setClipFilter}
        onSort={screen.setClipSort}
      />
    </>
  )
}
