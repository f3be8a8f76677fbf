/*
 * Helps a user bring in a YouTube video as a file: a button accepts a click or a dropped file, and
 * below it a drawing shows where YouTube Studio keeps the download. A click only asks the caller
 * to open its chooser, while a drop hands over the file directly. The drawing is exported on its
 * own and can show the thumbnail of a particular video.
 */
import { CheckIcon, DownloadIcon, EllipsisVerticalIcon, UploadIcon } from 'lucide-react'
import { type DragEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import { YOUTUBE_STUDIO_URL, youtubeHqThumbnailUrl } from '../links/index.ts'
import { ExternalLinkButton } from '../pieces/external-link-button.tsx'
import { ImportStepHeader } from '../pieces/import-step-header.tsx'
import { VideoPicture } from '../pieces/video-picture.tsx'

type YoutubeUploadHelpProps = {
  onBack: () => void
  onChooseFile: () => void
  /**
   * Called with one file, even if several are dropped together.
   */
  onDropFile: (file: File) => void
}

export function YoutubeUploadHelp({ onBack, onChooseFile, onDropFile }: YoutubeUploadHelpProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'home.import' })
  // Only drives the highlight of the drop area.
  const [isDraggedOver, setDraggedOver] = useState(false)

  // Handles dragover, dragleave and drop alike, so that the two calls below apply to all three and
  // the highlight follows from the event type alone.
  function follow(event: DragEvent): void {
    // Browsers refuse a drop unless dragover is cancelled, and cancelling the drop itself keeps
    // them from opening the file in place of the app.
    event.preventDefault()
    // The screen behind the dialog takes dropped files too.
    event.stopPropagation()
    // Dragover turns the highlight on; dragleave and drop turn it off. The button's children
    // ignore pointer events, because otherwise moving across the icon or the text would fire
    // dragleave on the way and make the highlight flicker.
    setDraggedOver(event.type === 'dragover')
    // Dragged text or a link carries no files, so file is undefined and the drop does nothing.
    // With three files dropped, the first is used and the other two are ignored.
    const [file] = event.dataTransfer.files
    if (event.type === 'drop' && file) onDropFile(file)
  }

  return (
    <>
      <ImportStepHeader
        title={t('youtube_title')}
        description={t('youtube_body')}
        onBack={onBack}
      />
      <button
        type="button"
        onClick={onChooseFile}
        onDragOver={follow}
        onDragLeave={follow}
        onDrop={follow}
        className={cn(
          'focus-ring flex flex-col items-center gap-0.5 rounded-panel border border-dashed py-6 transition-colors *:pointer-events-none',
          isDraggedOver
            ? 'border-main bg-main-container'
            : 'border-outline-field hover:bg-panel-hovered',
        )}
      >
        <UploadIcon aria-hidden className="mb-2 size-5 text-main" />
        <span className="text-body-2 font-semibold">{t('youtube_drop')}</span>
        <span className="text-caption text-on-surface-muted">{t('youtube_drop_hint')}</span>
      </button>
      <section className="flex flex-col gap-3">
        <div className="flex flex-wrap items-center justify-between gap-3">
          <div>
            <h3 className="text-body-2 font-semibold">{t('youtube_help_title')}</h3>
            <p className="text-caption text-on-surface-muted">{t('youtube_help_body')}</p>
          </div>
          <ExternalLinkButton href={YOUTUBE_STUDIO_URL}>{t('youtube_studio')}</ExternalLinkButton>
        </div>
        <StudioDownloadGuide youtubeId={null} />
      </section>
    </>
  )
}

/**
 * Grey bar that stands for a line of text in the drawing; each use adds its own width.
 */
const TEXT_BAR = 'block h-2 rounded-full bg-wash/10'

/** A drawing of a video's page in Studio that shows where its download is. */
export function StudioDownloadGuide({ youtubeId }: { youtubeId: string | null }) {
  // The drawing is hidden from screen readers, so the caption below it has to make sense alone.
  // With a null youtubeId the picture gets a null url instead of a thumbnail address, as on the
  // help page, where no video is known yet.
  const { t } = useTranslation('create_flow', { keyPrefix: 'qor_original' })
  return (
    <figure className="flex flex-col gap-2 text-caption text-on-surface-muted">
      <div
        aria-hidden
        className="relative rounded-panel border border-outline bg-surface-variant p-4"
      >
        <div className="flex items-center gap-2">
          <span className="flex-1 font-semibold text-on-surface">{t('guide.details')}</span>
          <span className="rounded-full bg-wash/8 px-3 py-1">{t('guide.save')}</span>
          <span className="relative grid size-6 place-items-center rounded-full bg-main-container text-main ring-2 ring-main">
            <EllipsisVerticalIcon className="size-3.5" />
            <CheckIcon className="absolute -top-2 -right-2 size-3.5 rounded-full bg-main stroke-3 p-0.5 text-on-main" />
          </span>
        </div>
        <div className="mt-3 flex gap-3">
          <VideoPicture
            url={youtubeId && youtubeHqThumbnailUrl(youtubeId)}
            className="w-32 rounded-large"
          />
          <div className="flex flex-1 flex-col gap-2 pt-1">
            <span className={`${TEXT_BAR} w-1/2`} />
            <span className={`${TEXT_BAR} w-2/3`} />
            <span className={`${TEXT_BAR} w-1/3`} />
          </div>
        </div>
        <div className="absolute top-12 right-4 w-36 rounded-field border border-outline bg-surface-variant-2 p-1 shadow-medium">
          <span className="flex items-center gap-2 rounded-medium bg-main-container px-2 py-1.5 font-semibold text-on-main-container">
            <DownloadIcon className="size-3.5" />
            {t('guide.download')}
          </span>
          <span className={`${TEXT_BAR} m-2 w-2/3`} />
        </div>
      </div>
      <figcaption>
        <p className="text-on-surface">{t('guide.caption')}</p>
        <p className="mt-1">{t('quality')}</p>
      </figcaption>
    </figure>
  )
}
