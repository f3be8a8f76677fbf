/*
 * Shows a video's thumbnail in a 16:9 box, with its length in a corner and room for extra
 * children. A film icon lies underneath and stays visible when there is no address or the image
 * fails to load.
 */
import { FilmIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'

import { cn, formatDurationText } from '../../../design-system/index.ts'

/**
 * Fills in the size at which the image is requested: "a-%{width}x%{height}.jpg" becomes
 * "a-320x180.jpg". An address without these places passes through unchanged.
 */
const fillThumbnailTemplate = (template: string): string =>
  template.replaceAll('%{width}', '320').replaceAll('%{height}', '180')

type VideoPictureProps = {
  /** May hold the places of a width and a height. */
  url: string | null | undefined
  /**
   * In milliseconds, so 33,000 is formatted as 33 seconds. Null and undefined hide the label,
   * while 0 still shows one.
   */
  durationMs?: number | null
  className?: string
  children?: ReactNode
}

export function VideoPicture({ url, durationMs, className, children }: VideoPictureProps) {
  // Keeps the failed address, not a flag, so a new `url` is tried without any reset. It is the
  // address before its places are filled in, the same form it is compared with.
  const [brokenUrl, setBrokenUrl] = useState<string>()
  return (
    <span
      className={cn(
        'relative grid aspect-video place-items-center overflow-hidden rounded-extra-large bg-wash/8',
        className,
      )}
    >
      <FilmIcon aria-hidden className="size-5 text-on-surface-muted/60" />
      {url && url !== brokenUrl && (
        <img
          src={fillThumbnailTemplate(url)}
          alt=""
          width={320}
          height={180}
          loading="lazy"
          draggable={false}
          onError={() => setBrokenUrl(url)}
          className="absolute inset-0 size-full object-cover"
        />
      )}
      {typeof durationMs === 'number' && (
        <span className="absolute right-1.5 bottom-1.5 rounded-medium bg-black/70 px-1.5 py-px text-small font-semibold text-white tabular-nums">
          {formatDurationText(durationMs / 1000)}
        </span>
      )}
      {children}
    </span>
  )
}
