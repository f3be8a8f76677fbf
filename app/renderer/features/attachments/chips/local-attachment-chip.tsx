import { AudioLinesIcon, FileVideoIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { YouTubeIcon } from '../../../design-system/index.ts'
import { isAttachmentFailed, type LocalAttachment } from '../local-attachment.ts'
import { LocalAttachmentStatus } from './local-attachment-status.tsx'
import { MediaChip, MediaChipTile } from './media-chip.tsx'

export type LocalAttachmentChipProps = {
  attachment: LocalAttachment
  onRemove: () => void
  onRetry: (chooseCookies: boolean) => void
}

export function LocalAttachmentChip({ attachment, onRemove, onRetry }: LocalAttachmentChipProps) {
  const { t } = useTranslation('desktop')
  return (
    <MediaChip
      name={attachment.title ?? t(`download.untitled.${attachment.source}`)}
      hasFailed={isAttachmentFailed(attachment)}
      onRemove={onRemove}
      thumbnail={
        <MediaChipTile>
          <LocalAttachmentThumbnail attachment={attachment} />
        </MediaChipTile>
      }
    >
      <LocalAttachmentStatus attachment={attachment} onRetry={onRetry} />
    </MediaChip>
  )
}

function LocalAttachmentThumbnail({
  attachment: { status, source },
}: {
  attachment: LocalAttachment
}) {
  if (status.kind === 'ready' && status.preview.posterUrl) {
    return (
      <img
        src={status.preview.posterUrl}
        alt=""
        draggable={false}
        className="size-14 bg-black object-cover transition-opacity duration-300 starting:opacity-0"
      />
    )
  }
  if (status.kind === 'ready' && status.media.kind === 'audio') return <AudioLinesIcon />
  return source === 'youtube' ? <YouTubeIcon /> : <FileVideoIcon />
}
