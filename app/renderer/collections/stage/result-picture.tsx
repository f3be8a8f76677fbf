/*
 * Fills its frame with a video wired to the playback hook, or with a still image when there is no
 * address to play.
 */
import { cn } from '../../design-system/index.ts'
import type { ResultPlayback } from './use-result-playback.ts'

type ResultPictureProps = {
  playback: ResultPlayback
  videoUrl: string | null
  thumbnailUrl: string | null
  fit: 'object-cover' | 'object-contain'
}

/** A result's video, or its thumbnail while there is none. */
export function ResultPicture({ playback, videoUrl, thumbnailUrl, fit }: ResultPictureProps) {
  const { videoRef, source, videoEvents, togglePlay } = playback
  const className = cn('absolute inset-0 size-full', fit)
  if (!videoUrl) return thumbnailUrl && <img alt="" src={thumbnailUrl} className={className} />
  // The key changes with the range as well as the address, so a new range gets a new element whose
  // metadata event sets the start and the duration again.
  return (
    <video
      key={source}
      ref={videoRef}
      src={videoUrl}
      poster={thumbnailUrl ?? undefined}
      preload="metadata"
      playsInline
      className={cn(className, 'cursor-pointer')}
      onClick={togglePlay}
      {...videoEvents}
    />
  )
}
