import { ClapperboardIcon } from 'lucide-react'

import type { SidebarItem } from '../../shell/library/index.ts'
import { DemoThumbnail } from '../../shell/thumbnails/index.ts'

type ProjectPictureProps = { item: SidebarItem; width: number; height: number }

export function ProjectPicture({ item, width, height }: ProjectPictureProps) {
  if (item.thumbnailUrl)
    return <DemoThumbnail src={item.thumbnailUrl} width={width} height={height} />
  return (
    <span className="grid size-full place-items-center text-on-surface-muted">
      <ClapperboardIcon
        aria-hidden
        strokeWidth={1.4}
        className="size-1/4 max-h-10 min-h-4 max-w-10 min-w-4"
      />
    </span>
  )
}
