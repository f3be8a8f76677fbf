/*
 * Brings a remote file to the user either through a plain browser link or by fetching it into
 * memory and saving the data. Apple touch devices and Android take the second way, with a progress
 * toast, and fall back to the link when the answer is refused, announced as too large or breaks
 * off. `downloadToFile` always fetches and has no such fallback: it throws.
 */
import { dismissToast, showProgressToast } from '../../design-system/index.ts'
import { getI18n } from '../locale/index.ts'
import { fileNameFromUrl } from './file-name-from-url.ts'
import { type DownloadProgress, readBodyWithProgress } from './read-body.ts'
import { clickDownloadLink, saveBlob } from './save-blob.ts'
import { isAndroid, isAppleTouchShareDevice } from './share-device.ts'

/**
 * 500 MiB; the Android limit below is 1 GiB.
 */
const DEVICE_SHARE_LIMIT_IOS = 524_288_000
const DEVICE_SHARE_LIMIT_ANDROID = 2 ** 30

export type DownloadOptions = {
  signal?: AbortSignal
  onProgress?: (progress: DownloadProgress) => void
}

/** Saves a remote file on the user's device. Phones have to hold the file to offer it. */
export async function downloadFile(url: string, name?: string): Promise<void> {
  if (isAppleTouchShareDevice()) await fetchForDevice(url, name, DEVICE_SHARE_LIMIT_IOS)
  else if (isAndroid()) await fetchForDevice(url, name, DEVICE_SHARE_LIMIT_ANDROID)
  else clickDownloadLink(url, name)
}

export async function downloadToFile(
  url: string,
  name: string,
  { signal, onProgress }: DownloadOptions = {},
): Promise<void> {
  const answer = await fetch(url, { signal })
  if (!answer.ok) {
    throw new Error(`Failed to download file "${name}": ${answer.status} ${answer.statusText}`)
  }
  await saveBlob(await readBodyWithProgress(answer, onProgress), name)
}

async function fetchForDevice(
  url: string,
  givenName: string | undefined,
  limitBytes: number,
): Promise<void> {
  const name = givenName || fileNameFromUrl(url)
  const toastId = `device-download-${url}`
  let data: Blob
  try {
    const answer = await fetch(url)
    // A missing length gives `Number(null)`, which is 0, so a file of unannounced size passes this
    // check. The unread body is cancelled because the link requests the file anew.
    if (!answer.ok || Number(answer.headers.get('content-length')) > limitBytes) {
      await answer.body?.cancel()
      clickDownloadLink(url, givenName)
      return
    }
    data = await readBodyWithProgress(answer, percentReporter(toastId, name))
  } catch (error) {
    console.warn('Could not fetch the video, handing the link to the browser', error)
    dismissToast(toastId)
    clickDownloadLink(url, givenName)
    return
  }
  // Saving stays outside the `try`: an error from it must not start a second download through the
  // link.
  dismissToast(toastId)
  await saveBlob(data, name)
}

function percentReporter(id: string, title: string): (progress: DownloadProgress) => void {
  let shownPercent: number | undefined
  return ({ loadedBytes, totalBytes }) => {
    // Rounds down, so 999 of 1,000 bytes show 99 and 100 appears only at the end. With an unknown
    // total it stays at 0.
    const percent = totalBytes ? Math.floor((loadedBytes / totalBytes) * 100) : 0
    // Many pieces can fall within one percent, and only a changed number is worth a toast update.
    if (percent === shownPercent) return
    shownPercent = percent
    const statusLabel = getI18n().t('shared:export_snackbar.status_downloading')
    showProgressToast({ id, title, statusLabel, progress: percent, status: 'active' })
  }
}
