import { type DragEvent, useEffect, useRef, useState } from 'react'

import { cn, formatMinutes } from '../../../design-system/index.ts'
import type { StockAsset } from '../../../foundation/api/index.ts'
import { TILE_RING } from '../parts/index.ts'
import { BusyVeil } from './busy-veil.tsx'

const HOVER_DELAY_MS = 200

export type StockTileSize = { width: number; height: number }

type StockAssetTileProps = StockTileSize & {
  asset: StockAsset
  isBusy: boolean
  onClick: () => void
  onDragStart: (event: DragEvent) => void
}

const formatStockDuration = (durationMs: number): string => formatMinutes(durationMs / 1_000)

export function StockAssetTile({ asset, width, height, isBusy, ...handlers }: StockAssetTileProps) {
  const [isHovered, setIsHovered] = useState(false)
  return (
    <button
      type="button"
      draggable
      aria-busy={isBusy}
      title={asset.title ?? undefined}
      className={cn(TILE_RING, 'relative block overflow-hidden rounded-large bg-neutral-container')}
      style={{ width, height }}
      onPointerEnter={() => setIsHovered(true)}
      onPointerLeave={() => setIsHovered(false)}
      {...handlers}
    >
      <img
        src={asset.previewUrl}
        alt={asset.title ?? ''}
        loading="lazy"
        draggable={false}
        className="size-full object-cover text-caption text-on-surface-muted"
      />
      {isHovered && asset.type === 'VIDEO' && <HoverVideo url={asset.url} />}
      {!!asset.durationMs && (
        <span className="absolute bottom-1 left-1 rounded-medium bg-black/65 px-1.5 text-small font-semibold text-white tabular-nums">
          {formatStockDuration(asset.durationMs)}
        </span>
      )}
      {isBusy && <BusyVeil />}
    </button>
  )
}

function HoverVideo({ url }: { url: string }) {
  const video = useRef<HTMLVideoElement>(null)
  const [isPlaying, setIsPlaying] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => video.current?.play().catch(() => undefined), HOVER_DELAY_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    <video
      ref={video}
      src={url}
      muted
      loop
      playsInline
      // A pointer that only passes over the tile fetches nothing.
      preload="none"
      className={cn(
        'pointer-events-none absolute inset-0 size-full object-cover transition-opacity',
        !isPlaying && 'opacity-0',
      )}
      onPlaying={() => setIsPlaying(true)}
    />
  )
}
