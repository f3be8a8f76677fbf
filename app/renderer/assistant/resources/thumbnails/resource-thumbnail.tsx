import { FilmIcon, ImageIcon, MusicIcon } from 'lucide-react'
import { type ComponentProps, useCallback, useEffect, useState } from 'react'

import { cn } from '../../../design-system/index.ts'
import type { DisplayKind } from '../media/media-names.ts'

const KIND_ICONS = { image: ImageIcon, video: FilmIcon, audio: MusicIcon }
const VIDEO_PATH = /\.(mp4|mov|webm|m4v)([?#]|$)/i
const STILL_SECONDS = 0.1

function Tile({ isLoading, ...rest }: ComponentProps<'span'> & { isLoading: boolean }) {
  return (
    <span
      aria-hidden
      className={cn(
        'grid size-14 shrink-0 place-items-center overflow-hidden rounded-field bg-wash/8 text-on-surface-muted',
        isLoading && 'animate-skeleton motion-reduce:animate-none',
      )}
      {...rest}
    />
  )
}

const pictureLookOf = (isLoaded: boolean, duration: string) =>
  cn('size-14 object-cover transition-opacity', duration, !isLoaded && 'opacity-0')

export function ResourceThumbnailPlaceholder({
  kind,
  isLoading = false,
}: {
  kind: DisplayKind
  isLoading?: boolean
}) {
  const KindIcon = KIND_ICONS[kind]
  return (
    <Tile
      isLoading={isLoading}
      data-testid="resource-thumbnail-placeholder"
      data-loading={isLoading}
    >
      <KindIcon className="size-5" />
    </Tile>
  )
}

export function ResourceImageThumbnail({
  src,
  kind,
  onFailed,
}: {
  src: string
  kind: DisplayKind
  onFailed?: () => void
}) {
  const [load, setLoad] = useState<'loading' | 'loaded' | 'failed'>('loading')
  if (load === 'failed') return <ResourceThumbnailPlaceholder kind={kind} />
  const fail = () => {
    setLoad('failed')
    onFailed?.()
  }
  return (
    <Tile isLoading={load === 'loading'} data-testid="resource-thumbnail" data-load={load}>
      <img
        src={src}
        alt=""
        draggable={false}
        className={pictureLookOf(load === 'loaded', 'duration-150')}
        onLoad={() => setLoad('loaded')}
        onError={fail}
      />
    </Tile>
  )
}

function VideoThumbnail({ url }: { url: string }) {
  const [load, setLoad] = useState<'loading' | 'loaded' | 'failed'>('loading')
  const loadWhileShown = useCallback(
    (video: HTMLVideoElement) => {
      video.src = `${url}#t=${STILL_SECONDS}`
      // A removed element goes on loading, and would ask for an object URL that is revoked by then.
      return () => {
        video.removeAttribute('src')
        video.load()
      }
    },
    [url],
  )
  if (load === 'failed') return <ResourceThumbnailPlaceholder kind="video" />
  return (
    <Tile isLoading={load === 'loading'}>
      <video
        ref={loadWhileShown}
        muted
        loop
        playsInline
        preload="metadata"
        className={pictureLookOf(load === 'loaded', 'duration-300')}
        onLoadedData={() => setLoad('loaded')}
        onError={() => setLoad('failed')}
        onPointerEnter={({ currentTarget }) => void currentTarget.play().catch(() => undefined)}
        onPointerLeave={({ currentTarget: video }) => {
          video.pause()
          video.currentTime = STILL_SECONDS
        }}
      />
    </Tile>
  )
}

/** An object URL keeps its file in memory, so it ends with the thumbnail. */
function useObjectUrl(file: File | null): string | null {
  const [url, setUrl] = useState<string | null>(null)
  useEffect(() => {
    if (!file) return
    const made = URL.createObjectURL(file)
    // oxlint-disable-next-line react/set-state-in-effect -- made here so that it is always released
    setUrl(made)
    return () => URL.revokeObjectURL(made)
  }, [file])
  return file && url
}

export type ResourceThumbnailProps = { kind: DisplayKind; src?: string | null; file?: File | null }

export function ResourceThumbnail({ kind, src, file = null }: ResourceThumbnailProps) {
  const fileUrl = useObjectUrl(kind === 'audio' ? null : file)
  const url = kind === 'video' ? (fileUrl ?? src) : (src ?? fileUrl)
  if (kind === 'audio' || !url) return <ResourceThumbnailPlaceholder kind={kind} />
  const isVideo = kind === 'video' && (url === fileUrl || VIDEO_PATH.test(url))
  return isVideo ? (
    <VideoThumbnail key={url} url={url} />
  ) : (
    <ResourceImageThumbnail key={url} src={url} kind={kind} />
  )
}
