import { ImageIcon } from 'lucide-react'

import { cn } from '../../../design-system/index.ts'
import type { BrollPicture } from './use-b-roll-pictures.ts'

type BrollThumbnailProps = { picture: BrollPicture | null; className: string }

export function BrollThumbnail({ picture, className }: BrollThumbnailProps) {
  if (!picture) {
    return (
      <span className={cn('grid place-items-center bg-wash/8 text-on-surface-muted', className)}>
        <ImageIcon aria-hidden className="size-4" />
      </span>
    )
  }
  return picture.kind === 'video' ? (
    <video
      aria-hidden
      muted
      playsInline
      preload="metadata"
      src={`${picture.url}#t=0.1`}
      className={cn('bg-black', className)}
    />
  ) : (
    <img alt="" draggable={false} src={picture.url} className={cn('bg-black', className)} />
  )
}
