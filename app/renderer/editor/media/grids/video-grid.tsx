/*
 * Shows videos as tiles in justified rows, with the still supplied by the caller. The size that
 * the layout gives a tile is passed on to the thumbnail renderer, less the borders. On top of the
 * button lies one state at a time: a failed upload, a running upload, processing, or else the
 * length. The same fields decide whether the tile can be clicked, dragged or deleted.
 */
import type { DragEvent, MouseEvent, ReactNode } from 'react'

import { Spinner } from '../../../design-system/index.ts'
import type { TileSize } from './justified-rows-layout.ts'
import { JustifiedRows } from './justified-rows.tsx'
import { formatMediaDuration } from './media-durations.ts'
import {
  layoutItemOf,
  TILE_GRID,
  TileButton,
  TileDeleteButton,
  TileFrame,
  TileName,
  TileVeil,
  UploadFailedOverlay,
  UploadProgressVeil,
} from './tile-parts.tsx'

export type VideoEntry = {
  id: string
  name: string
  originalWidth: number
  originalHeight: number
  /** In seconds; 0 when it is not known. */
  duration: number
  isDeletable?: boolean
  /** In percent; only while it uploads, or after that failed. */
  uploadProgress?: number
  uploadFailed?: boolean
  isProcessing?: boolean
  processingLabel?: string
}

type VideoActions<Entry> = {
  /**
   * May return nothing; an idle tile then shows the name instead.
   */
  renderThumbnail: (entry: Entry, size: TileSize) => ReactNode
  onVideoClick?: (entry: Entry, event: MouseEvent) => void
  onVideoDelete?: (entry: Entry) => void
  onVideoDragStart?: (entry: Entry, event: DragEvent) => void
  onVideoRetry?: (entry: Entry) => void
  allowDeleteWhileUploading?: boolean
  uploadFailedLabel?: string
  uploadRetryLabel?: string
}

/** The tile's two borders together. */
const BORDERS = 2

export function VideoGrid<Entry extends VideoEntry>({
  videos,
  ...actions
}: VideoActions<Entry> & { videos: readonly Entry[] }) {
  return (
    <JustifiedRows
      {...TILE_GRID}
      items={videos.map(layoutItemOf)}
      renderItem={({ entry }, size) => <VideoTile entry={entry} size={size} {...actions} />}
    />
  )
}

function VideoTile<Entry extends VideoEntry>({
  entry,
  size,
  ...actions
}: VideoActions<Entry> & { entry: Entry; size: TileSize }) {
  const { onVideoDelete, onVideoDragStart } = actions
  // A failed upload that keeps its progress stays busy as well, so it can be neither picked nor
  // dragged.
  const isBusy = entry.uploadProgress !== undefined || entry.isProcessing === true
  // Entries are deletable unless they say otherwise. A busy one also needs the caller's leave, for
  // instance where deleting means cancelling the upload.
  const mayDelete = entry.isDeletable !== false && (!isBusy || actions.allowDeleteWhileUploading)
  // The borders take their share of the cell: one of 95x95 leaves 93x93 for the still. A busy tile
  // without a still gets no name, as a veil covers it.
  return (
    <TileFrame title={entry.name}>
      <TileButton
        aria-label={entry.name}
        title={entry.name}
        disabled={isBusy}
        onClick={(event) => actions.onVideoClick?.(entry, event)}
        onDragStart={onVideoDragStart && ((event) => onVideoDragStart(entry, event))}
      >
        {actions.renderThumbnail(entry, {
          width: size.width - BORDERS,
          height: size.height - BORDERS,
        }) ||
          (!isBusy && <TileName>{entry.name}</TileName>)}
      </TileButton>
      <VideoState entry={entry} {...actions} />
      {onVideoDelete && mayDelete && (
        <TileDeleteButton name={entry.name} onDelete={() => onVideoDelete(entry)} />
      )}
    </TileFrame>
  )
}

function VideoState<Entry extends VideoEntry>({
  entry,
  onVideoRetry,
  uploadFailedLabel,
  uploadRetryLabel,
}: VideoActions<Entry> & { entry: Entry }) {
  // Has to come before the progress check: a failed entry may still carry its progress and would
  // otherwise look as if it were uploading.
  if (entry.uploadFailed) {
    // Stays undefined without a handler, so that the overlay leaves out its retry button.
    const onRetry = onVideoRetry && (() => onVideoRetry(entry))
    return (
      <UploadFailedOverlay
        label={uploadFailedLabel}
        retryLabel={uploadRetryLabel}
        onRetry={onRetry}
      />
    )
  }
  // Zero is a valid progress, so only undefined means that no upload is shown.
  if (entry.uploadProgress !== undefined) {
    return <UploadProgressVeil name={entry.name} percent={entry.uploadProgress} />
  }
  if (entry.isProcessing) {
    return (
      <TileVeil title={entry.processingLabel}>
        <Spinner size="md" label={entry.processingLabel} />
      </TileVeil>
    )
  }
  // Without a length, nobody has read the video yet.
  if (entry.duration === 0) return null
  return (
    <span className="pointer-events-none absolute bottom-1 left-1 rounded-medium bg-black/65 px-1.5 text-small font-semibold text-white tabular-nums">
      {formatMediaDuration(entry.duration)}
    </span>
  )
}
