/*
 * Offers a picker for JPEG and PNG files and, below it, a grid of the document's images, where a
 * click hands the picture's id to `choose`. Uploading and choosing are separate steps: picked
 * files go to the host's upload intake, and a tile appears once the document's media list holds
 * the image. The tab keeps no state of its own, as the pressed tile follows from `current`.
 */
import { UploadIcon } from 'lucide-react'
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'

import { FilePickButton } from '../../../../design-system/index.ts'
import { usePlayableUrls } from '../../../media/use-playable-urls.ts'
import { useMayAddMedia } from '../../../parts/index.ts'
import { NamedTile, TileGrid, TilePicture } from '../../parts/index.ts'
import type { BackgroundChoice } from './background-choice.ts'

export function UploadedBackgroundsTab({ host, current, choose }: BackgroundChoice) {
  const { t } = useTranslation('editor')
  const pictures = host.document.media.filter(({ kind }) => kind === 'image')
  const urlOf = usePlayableUrls(host.editor, pictures)
  const intake = host.media.uploads
  const mayAdd = useMayAddMedia(host)
  // The intake is a store outside React, so subscribing to its snapshot is what makes a failure
  // appear here without another reason to render. Entries of another kind, or still under way, are
  // dropped before the messages are built.
  const failed = useSyncExternalStore(intake.subscribe, intake.getSnapshot).filter(
    ({ kind, status }) => kind === 'image' && status === 'failed',
  )
  return (
    <>
      <div className="flex flex-col gap-2">
        <FilePickButton
          multiple
          size="sm"
          accept={{ 'image/jpeg': [], 'image/png': [] }}
          onFileSelect={(files) => mayAdd() && host.run(() => intake.upload(files))}
        >
          <UploadIcon />
          {t('background_panel.upload.action')}
        </FilePickButton>
        <p className="text-center text-caption text-on-surface-muted">
          {t('background_panel.upload.supported_types')}
        </p>
        {failed.map(({ id, name }) => (
          <p
            key={id}
            role="alert"
            className="rounded-large bg-error-container px-3 py-2 text-caption wrap-anywhere text-on-error-container"
          >
            {name} · {t('media_sidebar.upload_error')}
          </p>
        ))}
      </div>
      <TileGrid>
        {pictures.map((picture) => (
          <NamedTile
            key={picture.id}
            name={picture.name ?? picture.id}
            isPressed={current?.kind === 'media' && current.assetId === picture.id}
            onClick={() => choose({ kind: 'media', assetId: picture.id })}
          >
            <TilePicture src={urlOf(picture)} />
          </NamedTile>
        ))}
      </TileGrid>
    </>
  )
}
