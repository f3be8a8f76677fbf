/*
 * Draws a preset as a button with up to three layers: the picture or its substitute, a video while
 * the pointer is over it, and a cover on top. The video element exists only during the hover, so
 * leaving the tile discards it and the next hover starts afresh.
 */
import { type ComponentProps, type ReactNode, useState } from 'react'

import { cn } from '../../../design-system/index.ts'
import { TILE_RING } from './panel-layout.tsx'

type PreviewTileProps = Omit<ComponentProps<'button'>, 'children'> & {
  name: string
  thumbnail?: string
  /** Fetched only under the pointer. */
  video?: string
  /** Stands in the place of the name where there is no picture. */
  mark?: ReactNode
  /** Shown on a dark layer over the picture. */
  cover?: ReactNode
  selected?: boolean
}

/** A preset's picture as a button. Without a picture that loads, it shows the name. */
export function PreviewTile(props: PreviewTileProps) {
  // What remains in `button` is spread after the tile's own attributes. A caller that passes
  // `onPointerEnter` or `onPointerLeave` thus replaces the hover tracking.
  const { name, thumbnail, video, mark, cover, selected, className, ...button } = props
  const [isHovered, setHovered] = useState(false)
  // Keeps the URL that failed and not a mere flag, so a tile that is given another thumbnail tries
  // to load it.
  const [failedUrl, setFailedUrl] = useState<string>()
  // A URL of nothing but spaces is trimmed to an empty string and counts as none.
  const [pictureUrl, videoUrl] = [thumbnail?.trim(), video?.trim()]
  return (
    <button
      type="button"
      aria-label={name}
      aria-pressed={selected}
      title={name}
      className={cn(
        TILE_RING,
        'relative grid place-items-center overflow-hidden rounded-field bg-wash/6 text-on-surface-muted',
        className,
      )}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
      {...button}
    >
      {pictureUrl && pictureUrl !== failedUrl ? (
        <img
          src={pictureUrl}
          alt=""
          loading="lazy"
          draggable={false}
          className="absolute inset-0 size-full object-cover"
          onError={() => setFailedUrl(pictureUrl)}
        />
      ) : (
        mark || <span className="line-clamp-3 px-2 text-caption font-medium">{name}</span>
      )}
      {isHovered && videoUrl && <PreviewVideo url={videoUrl} />}
      {cover && (
        <span className="absolute inset-0 grid place-items-center bg-black/55 text-caption-highlight text-white backdrop-blur-xs">
          {cover}
        </span>
      )}
    </button>
  )
}

/**
 * Stays transparent until playback has begun, so the picture below remains visible while the video
 * loads.
 */
function PreviewVideo({ url }: { url: string }) {
  const [isPlaying, setPlaying] = useState(false)
  return (
    <video
      src={url}
      autoPlay
      muted
      loop
      playsInline
      className={cn('absolute inset-0 size-full object-cover', !isPlaying && 'opacity-0')}
      onPlaying={() => setPlaying(true)}
    />
  )
}
