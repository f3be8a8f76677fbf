/*
 * Shows pictures as tiles in justified rows. The grid turns each entry into a layout item that
 * carries the entry along, and the row component hands it back for drawing the tile. While an
 * entry uploads, its button is disabled and a veil shows the progress.
 */
import type { DragEvent, MouseEvent } from 'react'

import { JustifiedRows } from './justified-rows.tsx'
import {
  layoutItemOf,
  TILE_GRID,
  TileButton,
  TileDeleteButton,
  TileFrame,
  TileName,
  UploadProgressVeil,
} from './tile-parts.tsx'

export type PictureEntry = {
  id: string
  name: string
  /** May be empty. */
  thumbnail: string
  /**
   * Only the ratio of the two sizes matters for the layout; an unusable one makes the tile square.
   */
  originalWidth: number
  originalHeight: number
  /** In percent; only while it uploads. */
  uploadProgress?: number
}

type ImageActions<Entry> = {
  onImageClick?: (entry: Entry, event: MouseEvent) => void
  onImageDelete?: (entry: Entry) => void
  onImageDragStart?: (entry: Entry, event: DragEvent) => void
  allowDeleteWhileUploading?: boolean
}

export function ImageGrid<Entry extends PictureEntry>({
  images,
  ...actions
}: ImageActions<Entry> & { images: readonly Entry[] }) {
  return (
    <JustifiedRows
      {...TILE_GRID}
      items={images.map(layoutItemOf)}
      renderItem={({ entry }) => <ImageTile entry={entry} {...actions} />}
    />
  )
}

function ImageTile<Entry extends PictureEntry>({
  entry,
  onImageClick,
  onImageDelete,
  onImageDragStart,
  allowDeleteWhileUploading,
}: ImageActions<Entry> & { entry: Entry }) {
  const { name, thumbnail, uploadProgress } = entry
  // Zero percent counts as uploading too, hence no test for truth.
  const isUploading = uploadProgress !== undefined
  // The drag handler is wrapped only if there is one, because its presence is what makes the
  // button draggable. The picture itself is not, so that a drag belongs to the button.
  return (
    <TileFrame title={name}>
      <TileButton
        title={name}
        disabled={isUploading}
        onClick={(event) => onImageClick?.(entry, event)}
        onDragStart={onImageDragStart && ((event) => onImageDragStart(entry, event))}
      >
        {thumbnail ? (
          <img
            src={thumbnail}
            alt={name}
            loading="lazy"
            draggable={false}
            className="size-full object-cover"
          />
        ) : (
          <TileName>{name}</TileName>
        )}
      </TileButton>
      {isUploading && <UploadProgressVeil name={name} percent={uploadProgress} />}
      {onImageDelete && (!isUploading || allowDeleteWhileUploading) && (
        <TileDeleteButton name={name} onDelete={() => onImageDelete(entry)} />
      )}
    </TileFrame>
  )
}
