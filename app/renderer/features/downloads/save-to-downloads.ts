/*
 * Streams a hosted file into Downloads and reports on it through toasts. The request is checked
 * first, then the file is created, the chunks are written one after another, and the path of the
 * closed file names the success toast. One abort controller links the cancel button to the
 * request. Failures from every step meet in saveHostedFileToDownloads, which stays silent when a
 * cancel was the cause.
 */
import { dismissToast, showProgressToast, showToast } from '../../design-system/index.ts'
import type { ExportTarget, LocalExportFiles } from '../../foundation/desktop-app/index.ts'
import { getI18n } from '../../foundation/locale/index.ts'

class HostedFileFetchError extends Error {
  override readonly name = 'HostedFileFetchError'
  readonly status: number

  /** The address loses its query, which holds the signature. */
  constructor(url: string, status: number) {
    super(`Downloading ${url.split('?')[0]} answered ${status}`)
    this.status = status
  }
}

class DownloadsFileCreateError extends Error {
  override readonly name = 'DownloadsFileCreateError'
  readonly code: string

  constructor(fileName: string, { code, message }: { code: string; message: string }) {
    super(`Could not create ${fileName} in Downloads (${code}): ${message}`)
    this.code = code
  }
}

export type HostedFile = {
  url: string
  fileName: string
  exportFiles: Pick<LocalExportFiles, 'createInDownloads' | 'reveal'>
}

/** Never rejects: progress and outcome are toasts. */
export async function saveHostedFileToDownloads(file: HostedFile): Promise<void> {
  const { t } = getI18n()
  // Built from the address, so each progress update and the final dismissal mean the same toast.
  const id = `downloads-save-${file.url}`
  const download = new AbortController()
  // Starts undefined because null is a real value, progress of unknown size, and the first call
  // with it must get through.
  let shown: number | null | undefined
  const showProgress = (progress: number | null) => {
    // Many chunks fall within one percent, so repeats are skipped. The second check keeps a write
    // that finishes after a cancel from updating the toast again.
    if (progress === shown || download.signal.aborted) return
    shown = progress
    showProgressToast({
      id,
      title: file.fileName,
      statusLabel: t('shared:export_snackbar.status_downloading'),
      progress,
      cancelLabel: t('common:cancel'),
      onCancel: () => download.abort(),
    })
  }
  showProgress(null)
  try {
    showSaved(await fetchIntoDownloads(file, download.signal, showProgress), file)
  } catch (error) {
    // A cancel makes the request reject, which is no failure to report. The finally block still
    // takes the progress toast away.
    if (download.signal.aborted) return
    console.error('Saving the hosted file in Downloads failed', error)
    showDownloadFailure()
  } finally {
    dismissToast(id)
  }
}

export function showDownloadFailure(): void {
  const { t } = getI18n()
  showToast({
    status: 'error',
    title: t('shared:export_snackbar.failed_title'),
    description: t('shared:export_snackbar.failed_description'),
  })
}

async function fetchIntoDownloads(
  { url, fileName, exportFiles }: HostedFile,
  signal: AbortSignal,
  onProgress: (percent: number | null) => void,
): Promise<string> {
  const answer = await fetch(url, { signal })
  // Checked before a file is created, so a refused request leaves nothing in Downloads.
  if (!answer.ok || !answer.body) throw new HostedFileFetchError(url, answer.status)
  // A missing header becomes 0, which turns the progress below into null.
  const total = Number(answer.headers.get('Content-Length'))
  const created = await exportFiles.createInDownloads(fileName)
  if (created.kind !== 'created') {
    // The body will not be read, so it is released. A failure of that is ignored, as the error
    // thrown next is the one that matters.
    void answer.body.cancel().catch(() => {})
    throw new DownloadsFileCreateError(fileName, created.failure)
  }
  // 5 of 20 million bytes give 25. The cap is needed because the header counts compressed bytes
  // while the chunks arrive unpacked, so the sum can pass the total.
  return streamToExportFile(answer.body, created.target, (bytes) =>
    onProgress(total > 0 ? Math.min(100, Math.floor((bytes / total) * 100)) : null),
  )
}

/** Gives the path of the closed file; a failure leaves none. */
async function streamToExportFile(
  body: ReadableStream<Uint8Array>,
  target: ExportTarget,
  onBytes: (bytes: number) => void,
): Promise<string> {
  let position = 0
  try {
    for await (const chunk of body) {
      // Waiting here keeps the writes in order and stops a slow disk from being flooded with
      // chunks.
      await target.write(chunk, position)
      // Chunks of 3 and 5 bytes are written at 0 and 3, and the last progress reports 8.
      position += chunk.length
      onBytes(position)
    }
    // Awaited inside the try, so a file that cannot be closed is removed as well.
    return (await target.close()).path
  } catch (error) {
    // A failed removal is just logged, so the caller still gets the error that stopped the
    // download.
    await target
      .abort()
      .catch((failure: unknown) =>
        console.error('Could not remove the unfinished download', failure),
      )
    throw error
  }
}

/**
 * Shows the last part of the real path, split at either kind of slash, since the file may have got
 * another name than the one asked for.
 */
function showSaved(path: string, { exportFiles }: HostedFile): void {
  const { t } = getI18n()
  const reveal = () =>
    exportFiles
      .reveal(path)
      .catch((error: unknown) => console.error('Could not show the download in its folder', error))
  showToast(
    {
      status: 'success',
      title: t('shared:downloads_save.saved_title'),
      description: path.split(/[/\\]/).at(-1),
      action: { label: t('shared:downloads_save.reveal'), onClick: () => void reveal() },
    },
    { duration: Infinity, dismissible: true },
  )
}
