/*
 * Shows animated texts in two layouts that share the same cards: a short scrolling row, and a grid
 * that reads further pages as it is scrolled. Both read their own list through the catalogue hook,
 * but the insertions come from the caller. A text that is being added therefore looks busy in
 * every list that shows it.
 */
import { Skeleton, Spinner, useInfiniteScrollSentinel } from '../../../../design-system/index.ts'
import { LoadFailure, PreviewTile, ScrollingRow } from '../../parts/index.ts'
import {
  type AnimatedTextAsset,
  type AnimatedTextCollection,
  useAnimatedTextAssets,
} from './animated-text-assets.ts'

const ROW_LIMIT = 6
const PAGE_SIZE = 50
const PLACEHOLDERS = [0, 1, 2, 3]

export type Insertions = {
  busyIds: ReadonlySet<string>
  insert: (asset: AnimatedTextAsset) => void
}

type ListProps = { collection?: AnimatedTextCollection; insertions: Insertions }

export function AnimatedTextRow({ collection, insertions }: ListProps) {
  const { assets, isPending, isError, refetch } = useAnimatedTextAssets(collection, ROW_LIMIT)
  // A failure takes the place of the row only when there is nothing to show; texts already read
  // stay.
  if (isError && assets.length === 0) return <LoadFailure onRetry={refetch} />
  return (
    <ScrollingRow>
      <Cards {...{ assets, isPending, insertions }} className="aspect-square w-[44%] shrink-0" />
    </ScrollingRow>
  )
}

export function AnimatedTextGrid({ collection, insertions }: ListProps) {
  const query = useAnimatedTextAssets(collection, PAGE_SIZE)
  // The sentinel sits below the cards, so reaching the end of the list is what asks for the next
  // page.
  const sentinel = useInfiniteScrollSentinel(query)
  const { assets, isPending } = query
  return (
    <div>
      <div className="grid grid-cols-2 gap-2 not-empty:mb-2">
        <Cards {...{ assets, isPending, insertions }} className="aspect-square" />
      </div>
      <div ref={sentinel} />
      {query.isFetchingNextPage && <Spinner size="sm" className="mx-auto mt-1 block" />}
      {query.isError && <LoadFailure onRetry={query.refetch} />}
    </div>
  )
}

type CardsProps = {
  assets: readonly AnimatedTextAsset[]
  isPending: boolean
  insertions: Insertions
  className: string
}

function Cards({ assets, isPending, insertions, className }: CardsProps) {
  // Placeholders take the caller's class, so they have the shape of the cards that replace them.
  if (isPending) {
    return PLACEHOLDERS.map((key) => (
      <Skeleton key={key} className={`rounded-field ${className}`} />
    ))
  }
  return assets.map((asset) => (
    <AnimatedTextCard
      key={asset.id}
      asset={asset}
      className={className}
      busy={insertions.busyIds.has(asset.id)}
      onClick={() => insertions.insert(asset)}
    />
  ))
}

type CardProps = { asset: AnimatedTextAsset; busy: boolean; onClick: () => void; className: string }

/**
 * While busy, the tile is disabled and covered by a spinner; `button` carries the click and the
 * class through.
 */
function AnimatedTextCard({ asset, busy, ...button }: CardProps) {
  return (
    <PreviewTile
      {...button}
      name={asset.displayName}
      thumbnail={asset.thumbnailPreviewUrl}
      video={asset.videoPreviewUrl}
      disabled={busy}
      cover={busy && <Spinner size="md" intent="white" />}
    />
  )
}
