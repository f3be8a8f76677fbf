/*
 * Shows the results as a narrow column of thumbnails, with a button on top that brings the full
 * list back. Which results appear, and in what order, is up to the caller. The selection and the
 * folding both live in the screen, so a click here changes the same state that the full list
 * reads.
 */
import { PanelLeftOpenIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../design-system/index.ts'
import type { CollectionResult } from '../../features/collection-results/index.ts'
import { ResultThumbnail } from '../cards/index.ts'
import type { CollectionScreen } from '../screen/index.ts'

type CollapsedResultsRailProps = { screen: CollectionScreen; results: readonly CollectionResult[] }

export function CollapsedResultsRail({ screen, results }: CollapsedResultsRailProps) {
  const { t } = useTranslation('collection_v2', { keyPrefix: 'results' })
  return (
    <nav
      aria-label={t('title')}
      className="flex w-16 shrink-0 flex-col items-center gap-1 overflow-y-auto border-r border-outline py-2"
    >
      <IconButton
        size="sm"
        variant="ghost"
        aria-label={t('expand')}
        onClick={screen.layout.toggleResults}
      >
        <PanelLeftOpenIcon />
      </IconButton>
      {results.map((result) => {
        // The button has no text beside its thumbnail, so this serves as tooltip and accessible
        // name. An empty title falls back to a wording for the kind of result, which is why this
        // is || and not ??.
        const title = result.title || t(`untitled.${result.kind}`)
        return (
          <button
            key={result.id}
            type="button"
            title={title}
            aria-label={title}
            aria-current={result.id === screen.selected?.id}
            className="focus-ring grid size-12 shrink-0 place-items-center rounded-field hover:bg-wash/5 aria-[current=true]:bg-main-container"
            onClick={() => screen.select(result.id)}
          >
            <ResultThumbnail result={result} size="rail" />
          </button>
        )
      })}
    </nav>
  )
}
