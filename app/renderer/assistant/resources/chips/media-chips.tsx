/*
 * Draws the chips for media attached to a conversation, each from whichever source knows its
 * state. MediaChipRow picks a component per id: a record that is ready goes straight to the server
 * chip, any other first looks for a running upload with the same id. Both routes end in
 * MediaChipView, which joins thumbnail, name and status.
 */
import { memo } from 'react'

import { cn } from '../../../design-system/index.ts'
import { MediaChip } from '../../../features/attachments/index.ts'
import { useAssistantUploads } from '../../../features/conversations/index.ts'
import type { UploadItem } from '../../../features/uploads/index.ts'
import type { Conversation, MediaRecord } from '../../../foundation/api/index.ts'
import { type MediaChipState, uploadItemProgress } from '../media/media-chip-state.ts'
import { displayKindOfFile, fileTitleOf } from '../media/media-names.ts'
import { useResourceView } from '../media/use-resource-view.ts'
import {
  ResourceThumbnail,
  type ResourceThumbnailProps,
} from '../thumbnails/resource-thumbnail.tsx'
import { MediaChipStatus } from './media-chip-status.tsx'

type MediaChipViewProps = ResourceThumbnailProps & {
  name: string
  state: MediaChipState
  onRemove?: (() => void) | null
  onRetry: () => void
}

/**
 * Whatever is not named here belongs to the thumbnail and is passed on to it untouched.
 */
export function MediaChipView({ name, state, onRemove, onRetry, ...picture }: MediaChipViewProps) {
  return (
    <MediaChip
      thumbnail={<ResourceThumbnail {...picture} />}
      name={fileTitleOf(name)}
      onRemove={onRemove}
      hasFailed={state.kind === 'failed' || state.kind === 'import-failed'}
    >
      <MediaChipStatus state={state} onRetry={onRetry} />
    </MediaChip>
  )
}

export function UploadItemChip({ item }: { item: UploadItem }) {
  const { cancel, retry } = useAssistantUploads()
  // Removing a chip cancels its upload, so once the state is 'done' there is no remove action.
  const state = uploadItemProgress(item)
  return (
    <MediaChipView
      name={item.file.name}
      kind={displayKindOfFile(item.file)}
      file={item.file}
      state={state}
      onRemove={state.kind === 'done' ? null : () => cancel(item.id)}
      onRetry={() => retry(item.id)}
    />
  )
}

/**
 * The seed is the record that came with the conversation, if it had one. An attachedName takes
 * precedence over the name from the resource view.
 */
type ServerMediaChipProps = { mediaId: string; attachedName?: string; seed?: MediaRecord }

/**
 * memo compares props shallowly, so a redraw of the row skips this chip as long as its seed is the
 * same object.
 */
const ServerMediaChip = memo(function ServerMediaChip({
  mediaId,
  attachedName,
  seed,
}: ServerMediaChipProps) {
  const { name, kind, src, state, retry } = useResourceView(mediaId, seed)
  return (
    <MediaChipView
      name={attachedName ?? name}
      kind={kind}
      src={src}
      state={state}
      onRetry={retry}
    />
  )
})

// Apart, so that upload progress redraws no chip whose file has arrived.
function ArrivingMediaChip(props: ServerMediaChipProps) {
  // Reading the uploads here redraws this component as they progress. Once no upload item carries
  // the id, the chip is drawn from the server's record.
  const item = useAssistantUploads().items.find(({ mediaId }) => mediaId === props.mediaId)
  return item ? <UploadItemChip item={item} /> : <ServerMediaChip {...props} />
}

type MediaChipRowProps = {
  mediaIds: readonly string[]
  fileNames?: Record<string, string> | null
  media: Conversation['media']
  isUser?: boolean
}

/**
 * The ids serve as React keys, so they must not repeat within a row.
 */
export function MediaChipRow({ mediaIds, fileNames, media, isUser = false }: MediaChipRowProps) {
  return (
    <div className={cn('flex max-w-full flex-wrap items-start gap-2', isUser && 'justify-end')}>
      {mediaIds.map((mediaId) => {
        const seed = media?.[mediaId]
        // The choice is made anew on each render. When a record becomes READY the component type
        // changes, so React mounts a fresh chip even though the key is the same. A missing record
        // counts as still arriving.
        const Chip = seed?.status === 'READY' ? ServerMediaChip : ArrivingMediaChip
        return (
          <Chip key={mediaId} mediaId={mediaId} seed={seed} attachedName={fileNames?.[mediaId]} />
        )
      })}
    </div>
  )
}
