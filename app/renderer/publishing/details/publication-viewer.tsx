/*
 * Plays a post's video in a full-screen dialog, with a way back and an export button. Export
 * downloads the video under a name built from the post and the address. The button is disabled
 * meanwhile, and a failure raises a toast while the viewer stays open.
 */
import { useMutation } from '@tanstack/react-query'
import { ArrowLeftIcon, DownloadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  ButtonExport,
  Dialog,
  DialogContent,
  DialogPortal,
  DialogTitle,
  showToast,
} from '../../design-system/index.ts'
import { sanitizeFileName } from '../../features/uploads/index.ts'
import type { PublicationDetail } from '../../foundation/api/index.ts'
import { downloadToFile } from '../../foundation/file-downloads/index.ts'
import { PublicationPlayer } from '../player/index.ts'

export type PublicationViewerProps = {
  open: boolean
  onOpenChange: (open: boolean) => void
  event: PublicationDetail
}

export function PublicationViewer({ open, onOpenChange, event }: PublicationViewerProps) {
  const { t } = useTranslation()
  const { mutate: download, isPending } = useMutation({
    // The address comes in as the mutation's variable because `event.videoUrl` may be undefined
    // here; the button passes the value that was checked below.
    mutationFn: (url: string) => downloadToFile(url, publicationFileNameOf(event, url)),
    onError: () => showToast({ status: 'error', title: t('calendar:eventDialog.downloadFailed') }),
  })
  const { videoUrl } = event
  // This return has to stay below the hooks, which must run in the same order on each render.
  if (!videoUrl) return null
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      <DialogPortal>
        <DialogContent size="fullscreen" className="gap-4 border-0 bg-black p-4">
          <DialogTitle className="sr-only">
            {event.title || t('calendar:eventDialog.title')}
          </DialogTitle>
          <div className="flex justify-between">
            <Button intent="overlay" size="sm" onClick={() => onOpenChange(false)}>
              <ArrowLeftIcon />
              {t('common:navigation.back')}
            </Button>
            <ButtonExport size="sm" disabled={isPending} onClick={() => download(videoUrl)}>
              <DownloadIcon />
              {t('calendar:eventDialog.export')}
            </ButtonExport>
          </div>
          <PublicationPlayer
            src={videoUrl}
            poster={event.thumbnailPreview}
            controlsLayout="overlay"
            videoObjectFit="contain"
            // Its controls are at its lower end.
            className="after:toasts-above my-auto max-h-149.5 min-h-0 after:absolute after:bottom-20"
          />
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

function publicationFileNameOf({ id, title }: PublicationDetail, videoUrl: string): string {
  // Reads the path alone, so "/a/clip.MOV?size=2" gives "MOV". An address that cannot be parsed, a
  // path without an extension, or one longer than four characters gives undefined, and the name
  // then ends in "mp4".
  const extension = /\.([a-z0-9]{1,4})$/i.exec(URL.parse(videoUrl)?.pathname ?? '')?.[1]
  // Of a title in another script, nothing would be left.
  const base = title && /\w/.test(title) ? title : id
  // `\w` without the Unicode flag knows Latin letters, digits and the underscore. "A walk" becomes
  // "A walk.mp4" before sanitizing, while a title wholly in Cyrillic is replaced by the post's id.
  return sanitizeFileName(`${base}.${extension ?? 'mp4'}`)
}
