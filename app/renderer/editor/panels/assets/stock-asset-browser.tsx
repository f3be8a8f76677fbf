/*
 * Lets a person search one type of stock media and scroll through the results without end. Typed
 * text is trimmed and delayed before it becomes a query, and text that is too short falls back to
 * the type's default. The results load page by page as a sentinel below them comes into view. How
 * a tile looks and acts is left to the renderer passed in.
 */
import { SearchIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  InputGroup,
  Skeleton,
  TextField,
  useDebouncedValue,
  useInfiniteScrollSentinel,
} from '../../../design-system/index.ts'
import type { StockAsset } from '../../../foundation/api/index.ts'
import { JustifiedRows } from '../../media/grids/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { PanelBody, PanelFrame } from '../parts/index.ts'
import type { StockTileSize } from './stock-asset-tile.tsx'
import { StockAttribution } from './stock-attribution.tsx'
import { PanelErrorAlert } from './stock-errors.tsx'
import {
  aspectRatioOf,
  defaultStockQueries,
  MIN_SEARCH_LENGTH,
  stockKeyOf,
  type StockType,
  stockTypeLabels,
  useStockSearchQuery,
} from './stock-search.ts'

const SEARCH_DELAY_MS = 400
const PLACEHOLDERS = 12

/**
 * Shared with the overview's rows, so one renderer serves both places at different sizes.
 */
export type StockTiles = {
  type: StockType
  renderTile: (asset: StockAsset, size: StockTileSize) => ReactNode
}

type StockAssetBrowserProps = StockTiles & { onBack: () => void; onClose: () => void }

export function StockAssetBrowser({ type, renderTile, onBack, onClose }: StockAssetBrowserProps) {
  const { t } = useTranslation(['editor', 'native-editor'])
  const [text, setText] = useState('')
  // Trimming comes before the delay, so a space typed at the end does not count as a new search.
  const [typed] = useDebouncedValue(text.trim(), SEARCH_DELAY_MS)
  const query = typed.length >= MIN_SEARCH_LENGTH ? typed : defaultStockQueries[type]
  // The query is the key of the results, so a new one mounts them afresh and nothing of the former
  // list carries over.
  return (
    <PanelFrame>
      <PanelHeader title={t(stockTypeLabels[type])} onBack={onBack} onClose={onClose} />
      <div className="flex flex-col gap-2 px-4 py-1">
        <InputGroup
          leadingIcon={<SearchIcon />}
          onClear={text ? () => setText('') : undefined}
          clearLabel={t('native-editor:assets.clear_search')}
        >
          <TextField
            inputSize="sm"
            aria-label={t('native-editor:assets.search')}
            placeholder={t('assets_sidebar.search_assets')}
            value={text}
            onValueChange={setText}
          />
        </InputGroup>
        <StockAttribution type={type} />
      </div>
      <StockResults key={query} type={type} query={query} renderTile={renderTile} />
    </PanelFrame>
  )
}

function StockResults({ type, query, renderTile }: StockTiles & { query: string }) {
  const { t } = useTranslation('editor')
  const search = useStockSearchQuery(type, query, type === 'GIF' ? 50 : 60)
  const { data, isFetching, isError, isFetchNextPageError, fetchNextPage, refetch } = search
  // Any fetch counts as busy here, not just one for the next page, so scrolling does not ask for
  // more during a first load or a refetch. A failed next page is passed on as an error and has its
  // own retry below.
  const sentinel = useInfiniteScrollSentinel({
    hasNextPage: search.hasNextPage,
    isFetchingNextPage: isFetching,
    isError: isFetchNextPageError,
    fetchNextPage,
  })
  // A provider's ranking may shift between two pages and name an asset in both.
  const assets = new Map(
    data?.pages.flatMap((page) => page.assets).map((asset) => [stockKeyOf(asset), asset]),
  )
  // Before the first answer the map is empty, so the message for no results also waits until
  // nothing is loading and nothing has failed. An asset named twice keeps its first place in the
  // list. Pages already loaded stay visible above an error or the placeholders, and a retry asks
  // only for the page that failed, or for the whole search if it was not a next page.
  return (
    <PanelBody className="gap-2">
      {assets.size === 0 && !isFetching && !isError && (
        <p className="py-10 text-center text-body-2 text-on-surface-muted">
          {t('assets_sidebar.no_assets_found')}
        </p>
      )}
      {assets.size > 0 && (
        <JustifiedRows
          gap={8}
          targetRowHeight={type === 'VIDEO' ? 112 : 108}
          items={[...assets].map(([id, asset]) => ({
            id,
            asset,
            aspectRatio: aspectRatioOf(asset),
          }))}
          renderItem={({ asset }, size) => renderTile(asset, size)}
        />
      )}
      {isError && !isFetching && (
        <PanelErrorAlert
          error={search.error}
          onRetry={() => void (isFetchNextPageError ? fetchNextPage() : refetch())}
        />
      )}
      {isFetching && (
        <div className="grid grid-cols-3 gap-2">
          {Array.from({ length: PLACEHOLDERS }, (_, index) => (
            <Skeleton key={index} className="h-26 rounded-large" />
          ))}
        </div>
      )}
      <div ref={sentinel} />
    </PanelBody>
  )
}
