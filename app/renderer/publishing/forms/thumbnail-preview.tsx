/*
 * Shows a post's thumbnail and lets the person download it or put another picture in its place. A
 * picked file is checked, queued for upload and shown at once from a local URL, while the parent
 * hears its id only when the upload is ready. If the upload fails or the poster changes, the
 * poster is shown again and the parent is told undefined.
 */
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, showToast } from '../../design-system/index.ts'
import { HiddenFileInput, useMediaUploads } from '../../features/uploads/index.ts'
import { downloadToFile } from '../../foundation/file-downloads/index.ts'

const THUMBNAIL_TYPES = ['image/jpeg', 'image/png']
/**
 * The limit itself is allowed; the first size refused is 2,097,153 bytes.
 */
const THUMBNAIL_MAX_BYTES = 2_097_152

export type ThumbnailPreviewProps = {
  projectId: string
  posterUrl: string | null
  /** Told the chosen picture's id once the service has it, and nothing until then. */
  onMediaChange: (mediaId: string | undefined) => void
}

export function ThumbnailPreview(props: ThumbnailPreviewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const { shownUrl, replace } = useThumbnailReplacement(props)
  const chooser = useRef<HTMLInputElement>(null)
  // The failure is caught here, so the click handler can drop the promise without an unhandled
  // rejection.
  const download = (url: string) =>
    downloadToFile(url, 'thumbnail.jpg').catch(() =>
      showToast({ status: 'error', title: t('download_thumbnail_failed') }),
    )
  return (
    <div className="group relative aspect-video w-72 shrink-0 self-start overflow-hidden rounded-extra-large bg-wash/8">
      {shownUrl && <img src={shownUrl} alt="" className="size-full object-contain" />}
      <div className="absolute inset-0 flex items-center justify-center gap-2 opacity-0 transition-opacity group-hover:opacity-100 focus-within:opacity-100">
        <Button intent="overlay" size="sm" onClick={() => chooser.current?.click()}>
          {t('replace_thumbnail')}
        </Button>
        {shownUrl && (
          <Button intent="overlay" size="sm" onClick={() => void download(shownUrl)}>
            {t('download_thumbnail')}
          </Button>
        )}
      </div>
      <HiddenFileInput
        ref={chooser}
        accept={THUMBNAIL_TYPES.join()}
        onFiles={([file]) => replace(file)}
      />
    </div>
  )
}

function useThumbnailReplacement({ projectId, posterUrl, onMediaChange }: ThumbnailPreviewProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  const uploads = useMediaUploads({
    projectId,
    acceptsFile: ({ type }) => THUMBNAIL_TYPES.includes(type),
  })
  // instead holds the poster that was current when the file was picked.
  const [picked, setPicked] = useState<{ itemId: string; url: string; instead: string | null }>()
  // A pick counts only as long as that poster is the current one. A new posterUrl drops it without
  // resetting the state.
  const chosen = picked?.instead === posterUrl ? picked : undefined
  const item = uploads.items.find(({ id }) => id === chosen?.itemId)
  const status = item?.state.status
  // Turns every state but ready into undefined, so an id is not passed on early.
  const mediaId = (status === 'ready' && item?.mediaId) || undefined

  // Also runs on mount, with undefined. The callback should keep its identity between renders, or
  // this runs again each time it changes.
  useEffect(() => onMediaChange(mediaId), [mediaId, onMediaChange])
  // Frees the local URL when another file replaces it or the component goes away, not earlier, as
  // the image may still be showing it.
  useEffect(() => picked && (() => URL.revokeObjectURL(picked.url)), [picked])
  useEffect(() => {
    if (status !== 'failed') return
    showToast({
      status: 'error',
      title: t('replace_thumbnail_failed_title'),
      description: t('replace_thumbnail_failed_description'),
    })
  }, [status, t])

  const replace = (file: File) => {
    const isKnownType = THUMBNAIL_TYPES.includes(file.type)
    // Both checks come before the upload is queued. The type is reported first: a GIF that is also
    // too large is called a wrong type.
    if (!isKnownType || file.size > THUMBNAIL_MAX_BYTES) {
      const description = t(`thumbnail_${isKnownType ? 'too_large' : 'wrong_type'}_description`)
      showToast({ status: 'error', title: t('thumbnail_refused_title'), description })
      return
    }
    setPicked({
      itemId: uploads.enqueue([file])[0]!.id,
      url: URL.createObjectURL(file),
      instead: posterUrl,
    })
  }
  // The local picture is shown while the upload is still running; only a failure brings the poster
  // back.
  return { shownUrl: chosen && status !== 'failed' ? chosen.url : posterUrl, replace }
}
