/*
 * Draws the two dashed areas that stand in for rows while the timeline has no clips. Dragging over
 * an area decides whether it claims the drag and lights up; dropping reads the media and puts it
 * on the main row, all within the host's processing state.
 */
import { FilmIcon, MusicIcon } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { draggedMediaKind, insertMediaOnMainRow, readMediaDrop } from '../../commands/index.ts'
import { timelineRowHeight } from '../rows/index.ts'
import { claimDrag, hasLeft, useTimeline } from '../state/index.ts'

function EmptyRowDropZone({
  target,
  children,
}: {
  target: 'media' | 'audio'
  children: ReactNode
}) {
  const { host } = useTimeline()
  const [isHighlighted, setHighlighted] = useState(false)

  // An `audio` drag fits only the audio area, and any other known kind only the media area. A drag
  // of undefined kind is refused by both and left unclaimed.
  function accept(event: DragEvent): boolean {
    const kind = draggedMediaKind(event.dataTransfer)
    const isAccepted = kind !== undefined && (kind === 'audio') === (target === 'audio')
    if (isAccepted) claimDrag(event)
    return isAccepted
  }

  function onDrop(event: DragEvent): void {
    if (!accept(event)) return
    // A drop is not followed by a dragleave event, so the highlight has to be cleared here.
    setHighlighted(false)
    // Both areas insert by the same call, and a drop that yields no media id changes nothing.
    async function insert(): Promise<void> {
      const mediaId = await readMediaDrop(host, event.dataTransfer)
      if (mediaId) insertMediaOnMainRow(host, mediaId)
    }
    host.run(() => host.media.processing(insert))
  }

  return (
    <div
      className={cn(
        'flex items-center gap-2 rounded-medium border border-dashed px-4 text-caption transition-colors duration-100 [&>svg]:size-3.5',
        isHighlighted
          ? 'border-solid border-main bg-main-container text-on-main-container'
          : 'border-outline-high/50 bg-wash/3 text-on-surface-muted',
      )}
      style={{ height: timelineRowHeight(target === 'media') }}
      onDragOver={(event) => setHighlighted(accept(event))}
      onDragLeave={(event) => hasLeft(event) && setHighlighted(false)}
      onDrop={onDrop}
    >
      {children}
    </div>
  )
}

export function EmptyTimelineDropZones() {
  const { t } = useTranslation('editor')
  return (
    <div className="flex flex-col gap-1.5 pr-4">
      <EmptyRowDropZone target="media">
        <FilmIcon />
        {t('timeline.empty_media_drop')}
      </EmptyRowDropZone>
      <EmptyRowDropZone target="audio">
        <MusicIcon />
        {t('timeline.empty_audio_drop')}
      </EmptyRowDropZone>
    </div>
  )
}
