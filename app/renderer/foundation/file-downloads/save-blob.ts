/*
 * Gives a Blob to the user through the share sheet on Apple touch devices and through a temporary
 * link elsewhere. Sharing falls back in steps: a file that cannot be shared is downloaded, a
 * refused permission leads to a toast whose button shares again, and other failures end in a
 * download. Closing the sheet counts as the user's choice and does nothing more.
 */
import { dismissToast, showToast } from '../../design-system/index.ts'
import { getI18n } from '../locale/index.ts'
import { isAppleTouchShareDevice } from './share-device.ts'

/**
 * A click only starts the download, so the object URL has to outlive it; revoking at once could
 * cut off the save.
 */
const OBJECT_URL_LIFETIME_MS = 60_000

const TYPES_BY_EXTENSION: Readonly<Record<string, string>> = {
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
}

/** Hands data to the user: to the share sheet where that is how files are kept, else as a download. */
export async function saveBlob(data: Blob, name: string): Promise<void> {
  if (isAppleTouchShareDevice()) await shareFile(fileForSharing(data, name))
  else downloadBlob(data, name)
}

export function clickDownloadLink(url: string, name?: string): void {
  const link = document.createElement('a')
  link.href = url
  if (name) link.download = name
  document.body.append(link)
  link.click()
  link.remove()
}

export function fileForSharing(data: Blob, name: string): File {
  const extension = name.split('.').at(-1)?.toLowerCase() ?? ''
  const isShareable = /^(?:video|image)\//.test(data.type)
  // An extension missing from the table leaves the type as it was. `Clip.MOV` without a usable
  // type becomes `video/quicktime`.
  const type = isShareable ? data.type : (TYPES_BY_EXTENSION[extension] ?? data.type)
  return new File([data], name, { type })
}

function downloadBlob(data: Blob, name: string): void {
  const url = URL.createObjectURL(data)
  clickDownloadLink(url, name)
  setTimeout(() => URL.revokeObjectURL(url), OBJECT_URL_LIFETIME_MS)
}

async function shareFile(file: File): Promise<void> {
  // The optional call also sends browsers without `canShare` to the download.
  if (!navigator.canShare?.({ files: [file] })) {
    downloadBlob(file, file.name)
    return
  }
  try {
    await navigator.share({ files: [file] })
  } catch (error) {
    // The user closed the sheet, so a download now would be unwanted.
    if (isNamed(error, 'AbortError')) return
    if (isNamed(error, 'NotAllowedError')) offerSaveToGallery(file)
    else downloadAfterFailedShare(file, error)
  }
}

/** The share sheet opens only right after a touch, which a long download has used up. */
function offerSaveToGallery(file: File): void {
  const { t } = getI18n()
  const toast = showToast(
    {
      status: 'success',
      title: t('shared:save_to_gallery.title'),
      description: file.name,
      action: {
        label: t('shared:save_to_gallery.action'),
        // Runs inside a fresh click, which is what `share` needs. A second `NotAllowedError` ends
        // in a download and not in another toast, so the offer cannot repeat itself forever.
        onClick: async () => {
          dismissToast(toast)
          try {
            await navigator.share({ files: [file] })
          } catch (error) {
            if (!isNamed(error, 'AbortError')) downloadAfterFailedShare(file, error)
          }
        },
      },
    },
    { duration: Infinity, dismissible: true },
  )
}

function downloadAfterFailedShare(file: File, error: unknown): void {
  console.warn('Share sheet failed, downloading the video instead', error)
  downloadBlob(file, file.name)
}

function isNamed(error: unknown, name: string): boolean {
  return error instanceof Error && error.name === name
}
