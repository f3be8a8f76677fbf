import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  CloseButton,
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
} from '../../../design-system/index.ts'
import type { MediaRecord } from '../../../foundation/api/index.ts'
import { mediaQueryKey, refreshQuery } from '../../../foundation/live-events/index.ts'
import { type DisplayKind, fileTitleOf } from '../media/media-names.ts'
import { useResourceView } from '../media/use-resource-view.ts'
import { ResourceImageThumbnail, ResourceThumbnailPlaceholder } from './resource-thumbnail.tsx'

export function ResourcePreviewThumbnail({
  mediaId,
  seed,
}: {
  mediaId: string
  seed?: MediaRecord
}) {
  const { t } = useTranslation('assistant')
  const cache = useQueryClient()
  const { name, src, playUrl, mediaKind, state } = useResourceView(mediaId, seed)
  const [isOpen, setOpen] = useState(false)
  const hasAskedAgain = useRef(false)
  if (!src) {
    return (
      <ResourceThumbnailPlaceholder
        kind={mediaKind}
        isLoading={['starting', 'uploading', 'importing'].includes(state.kind)}
      />
    )
  }
  // Signed addresses expire; a picture that fails with a fresh one is broken for good.
  const askForFreshAddresses = () => {
    if (!hasAskedAgain.current) refreshQuery(cache, mediaQueryKey(mediaId))
    hasAskedAgain.current = true
  }
  const title = fileTitleOf(name)
  return (
    <>
      <button
        type="button"
        aria-label={t('resources.preview', { name: title })}
        data-testid="resource-preview-open"
        disabled={!playUrl}
        className="focus-ring block shrink-0 rounded-field transition-opacity enabled:hover:opacity-dim-1"
        onClick={() => setOpen(true)}
      >
        <ResourceImageThumbnail
          key={src}
          src={src}
          kind={mediaKind}
          onFailed={askForFreshAddresses}
        />
      </button>
      <Dialog open={isOpen} onOpenChange={setOpen}>
        <DialogPortal>
          <DialogOverlay />
          <DialogContent size="lg" className="gap-4">
            <DialogTitle className="truncate">{title}</DialogTitle>
            <Preview kind={mediaKind} url={playUrl} title={title} />
            <CloseButton aria-label={t('resources.preview_close')} />
          </DialogContent>
        </DialogPortal>
      </Dialog>
    </>
  )
}

function Preview({ kind, url, title }: { kind: DisplayKind; url: string | null; title: string }) {
  const { t } = useTranslation('assistant')
  if (!url)
    return <p className="text-body-2 text-on-surface-muted">{t('resources.preview_unavailable')}</p>
  if (kind === 'audio') return <audio src={url} controls className="w-full" />
  const look = 'mx-auto max-h-[80dvh] min-h-0 max-w-full rounded-extra-large object-contain'
  if (kind === 'image')
    return <img src={url} alt={title} data-testid="resource-preview-image" className={look} />
  return (
    <video
      src={url}
      controls
      autoPlay
      playsInline
      data-testid="resource-preview-video"
      className={look}
    />
  )
}
