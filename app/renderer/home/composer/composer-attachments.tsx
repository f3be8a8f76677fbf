import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'

import {
  MediaChipView,
  resourceChipState,
  useImportStatus,
  useRetryImport,
} from '../../assistant/resources/index.ts'
import { LocalAttachmentChips } from '../../features/attachments/index.ts'
import { useMediaRecord } from '../../features/uploads/index.ts'
import type { HomeComposerModel } from './use-desktop-composer.ts'

const WAITING_FOR_IMPORT = { kind: 'importing', percent: 0 } as const
const NOT_ASKED_FOR = { kind: 'failed', failure: 'retryable' } as const

export function ComposerAttachments({ composer }: { composer: HomeComposerModel }) {
  const { t } = useTranslation()
  const { local, linkImport, importedVideos, removeImportedVideo, hasFailedAttachments } = composer
  const { importingLinks } = linkImport
  const row = useRef<HTMLDivElement>(null)
  const count = local.attachments.length
  const earlierCount = useRef(count)
  useEffect(() => {
    if (count > earlierCount.current) row.current?.scrollTo({ left: 0, behavior: 'smooth' })
    earlierCount.current = count
  }, [count])
  // The notice below speaks of a red chip, which may lie beyond the row's edge.
  useEffect(() => {
    if (!hasFailedAttachments) return
    const failure = row.current?.querySelector('[role=group]:has([role=alert])')
    failure?.scrollIntoView({ behavior: 'smooth', block: 'nearest', inline: 'nearest' })
  }, [hasFailedAttachments])

  if (count + importingLinks.length + importedVideos.length === 0) return null
  return (
    <div
      ref={row}
      className="scrollbar-thin flex items-start gap-2 overflow-x-auto pb-1 *:shrink-0"
    >
      <LocalAttachmentChips attachments={local.attachments} local={local} />
      {importingLinks.map((link, index) => (
        <MediaChipView
          key={index}
          kind="video"
          src={null}
          name={link.title ?? t('workspace:home.link_video.twitch')}
          state={link.hasFailed ? NOT_ASKED_FOR : WAITING_FOR_IMPORT}
          onRemove={link.hasFailed ? () => linkImport.remove(link) : undefined}
          onRetry={() => linkImport.retry(link)}
        />
      ))}
      {importedVideos.map(({ mediaId, name }) => (
        <ImportedVideoChip
          key={mediaId}
          mediaId={mediaId}
          name={name ?? t('assistant:chip.unnamed')}
          onRemove={removeImportedVideo && (() => removeImportedVideo(mediaId))}
        />
      ))}
    </div>
  )
}

function ImportedVideoChip({
  mediaId,
  name,
  onRemove,
}: {
  mediaId: string
  name: string
  onRemove?: () => void
}) {
  const { data: record } = useMediaRecord(mediaId)
  const progress = useImportStatus(mediaId, record)
  const retry = useRetryImport(mediaId)
  const poster = progress?.posterUrl ?? record?.playback?.posterUrl ?? null
  const importId = progress?.importId ?? record?.import?.importId
  const isDone = progress?.status === 'IMPORTED' || record?.status === 'READY'
  const done = { kind: 'done', sizeBytes: null, durationMs: record?.durationMs ?? null } as const
  return (
    <MediaChipView
      kind={poster ? 'image' : 'video'}
      src={poster}
      name={name}
      state={
        isDone
          ? done
          : record || progress
            ? resourceChipState(record, progress)
            : WAITING_FOR_IMPORT
      }
      onRemove={onRemove}
      onRetry={() => importId && retry.mutate(importId)}
    />
  )
}
