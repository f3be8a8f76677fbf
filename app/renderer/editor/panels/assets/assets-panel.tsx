/*
 * Offers stock pictures, videos, GIFs and frame shapes to add to the project. The panel switches
 * between an overview of short rows, a searchable list of one stock type and the whole shape
 * catalogue. Both tile renderers are made here and handed down, so a tile acts the same in a row
 * as in a full list. Clicks go through one shared insertion, while dragging writes a payload for
 * whoever takes the drop.
 */
import { secondsToTicks } from '@kavrix/editor-document'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Skeleton } from '../../../design-system/index.ts'
import type { StockAsset } from '../../../foundation/api/index.ts'
import { type MediaDragPayload, writeMediaDrag } from '../../commands/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { PanelBody, PanelFrame, PanelSection, ScrollingRow } from '../parts/index.ts'
import { FrameShapeButton } from './frame-shape-button.tsx'
import { featuredFrameShapes, type FrameShape, frameShapeCatalog } from './frame-shapes.ts'
import { StockAssetBrowser, type StockTiles } from './stock-asset-browser.tsx'
import { StockAssetTile } from './stock-asset-tile.tsx'
import { StockAttribution } from './stock-attribution.tsx'
import { PanelErrorAlert } from './stock-errors.tsx'
import {
  aspectRatioOf,
  defaultStockQueries,
  stockKeyOf,
  type StockType,
  stockTypeLabels,
  useStockSearchQuery,
} from './stock-search.ts'
import { useAssetInsertion } from './use-asset-insertion.ts'

const STOCK_TYPES = ['IMAGE', 'VIDEO', 'GIF'] as const
const MEDIA_KINDS = { IMAGE: 'image', VIDEO: 'video', GIF: 'gif' } as const
const ROW_LENGTH = 8
/**
 * Matches the h-26 of the placeholders, 104 pixels at Tailwind's default spacing, so the row keeps
 * its height when the tiles arrive.
 */
const ROW_HEIGHT = 104

/**
 * Ticks are counted from seconds, so 65,900 ms goes in as 65.9. A missing or zero duration is left
 * undefined.
 */
const dragPayloadOf = (asset: StockAsset): MediaDragPayload => ({
  from: 'stock',
  asset,
  kind: MEDIA_KINDS[asset.type],
  durationTicks: asset.durationMs ? secondsToTicks(asset.durationMs / 1_000) : undefined,
})

export function AssetsPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation()
  // Undefined stands for the overview, which is also where Back leads.
  const [view, setView] = useState<StockType | 'frames'>()
  // Called above the views, so what it knows of running imports outlasts a switch between them.
  const insertion = useAssetInsertion(host)
  const exits = { onBack: () => setView(undefined), onClose }
  const seeAll = (all: typeof view) => ({
    label: t('editor:assets_sidebar.see_all'),
    onClick: () => setView(all),
  })

  // The caller sets the size: a row derives it from a fixed height, the full list from its
  // justified layout.
  const renderTile: StockTiles['renderTile'] = (asset, size) => (
    <StockAssetTile
      key={stockKeyOf(asset)}
      asset={asset}
      {...size}
      isBusy={insertion.isStockBusy(asset)}
      onClick={() => insertion.insertStock(asset)}
      onDragStart={(event) => writeMediaDrag(event, dragPayloadOf(asset))}
    />
  )
  const renderShape = (shape: FrameShape) => (
    <FrameShapeButton
      key={shape.type}
      shape={shape}
      isFeatured={view === undefined}
      isBusy={insertion.isFrameBusy(shape.type)}
      onClick={() => insertion.insertFrame(shape.type)}
    />
  )

  // The early returns stand below every hook, since hooks must run in the same order on each
  // render.
  if (view === 'frames') {
    return (
      <PanelFrame key={view}>
        <PanelHeader title={t('editor:frame_shapes.title')} {...exits} />
        <PanelBody>
          {frameShapeCatalog.map(({ labelKey, shapes }) => (
            <PanelSection key={labelKey} title={t(labelKey)}>
              <div className="grid grid-cols-3 gap-2">{shapes.map(renderShape)}</div>
            </PanelSection>
          ))}
        </PanelBody>
      </PanelFrame>
    )
  }
  if (view) return <StockAssetBrowser type={view} renderTile={renderTile} {...exits} />
  return (
    <PanelFrame>
      <PanelHeader title={t('editor:sidebar.assets')} onClose={onClose} />
      <PanelBody className="gap-2">
        {STOCK_TYPES.map((type) => (
          <PanelSection key={type} title={t(stockTypeLabels[type])} seeAll={seeAll(type)}>
            <StockRow type={type} renderTile={renderTile} />
            <StockAttribution type={type} />
          </PanelSection>
        ))}
        <PanelSection title={t('editor:frame_shapes.title')} seeAll={seeAll('frames')}>
          <ScrollingRow>{featuredFrameShapes.map(renderShape)}</ScrollingRow>
        </PanelSection>
      </PanelBody>
    </PanelFrame>
  )
}

/**
 * Each row runs its own query, so one refused type leaves the others untouched.
 */
function StockRow({ type, renderTile }: StockTiles) {
  const { data, error, isError, isFetching, refetch } = useStockSearchQuery(
    type,
    defaultStockQueries[type],
    ROW_LENGTH,
  )
  const assets = data?.pages[0]?.assets
  // The alert needs all three: nothing to show, an error and no request under way. A retry
  // therefore brings the placeholders back, and assets already loaded stay in place if a later
  // fetch fails.
  if (!assets && isError && !isFetching) {
    return <PanelErrorAlert error={error} onRetry={() => void refetch()} />
  }
  // Placeholders stand in only while assets are undefined; an empty answer gives an empty row. An
  // asset of ratio 1.5 becomes 156 wide at a height of 104.
  return (
    <ScrollingRow>
      {assets?.map((asset) =>
        renderTile(asset, { width: ROW_HEIGHT * aspectRatioOf(asset), height: ROW_HEIGHT }),
      ) ??
        Array.from({ length: ROW_LENGTH }, (_, index) => (
          <Skeleton key={index} className="h-26 w-30 rounded-large" />
        ))}
    </ScrollingRow>
  )
}
