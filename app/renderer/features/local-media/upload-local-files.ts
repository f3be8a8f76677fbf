import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'

import type { Domain } from '../../foundation/api/index.ts'
import { createMediaUploadQueue, readLibraryFile, type UploadState } from '../uploads/index.ts'
import { LocalMediaError } from './local-media-error.ts'
import type { UsedFile } from './unsent-files.ts'

export type LocalFileUpload = {
  domain: Domain
  library: Pick<DesktopMediaBridge, 'locate'>
  signal: AbortSignal
  /** From 0 to 1, over all files; null while one is read, before anything of it can be sent. */
  onProgress: (progress: number | null) => void
}

type LocalFile = Pick<DesktopMediaFile, 'name' | 'mimeType' | 'sizeBytes' | 'url'>

/** Sends the originals: a lighter copy would be seen in the rendered video. */
export async function uploadLocalFiles(
  used: readonly UsedFile[],
  upload: LocalFileUpload,
): Promise<void> {
  const { library, signal, onProgress } = upload
  const files = await Promise.all(used.map((file) => locateFile(library, file)))
  const totalBytes = files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)
  let doneBytes = 0
  // One after the other: while a file is being sent, the browser keeps a copy of it.
  for (const [index, { contentHash }] of used.entries()) {
    const file = files[index]!
    const onShare = (share: number | null) =>
      onProgress(
        share === null ? null : (doneBytes + share * file.sizeBytes) / Math.max(totalBytes, 1),
      )
    onShare(null)
    const content = await readFile(file, signal)
    await sendFile(content, contentHash, { ...upload, onProgress: onShare })
    doneBytes += file.sizeBytes
  }
}

async function locateFile(
  library: LocalFileUpload['library'],
  { contentHash, name }: UsedFile,
): Promise<LocalFile> {
  const found = await library.locate(contentHash)
  if (!found) throw new LocalMediaError('media-unreadable', `${name} is not on this computer`)
  return found
}

async function readFile(file: LocalFile, signal: AbortSignal): Promise<File> {
  const { name } = file
  try {
    return await readLibraryFile(file, name, signal)
  } catch (cause) {
    signal.throwIfAborted()
    throw new LocalMediaError('media-unreadable', `${name} could not be read`, { cause })
  }
}

/** A stopped upload keeps its session, and the next one of the same file goes on from there. */
async function sendFile(
  file: File,
  usedHash: string,
  { domain, signal, onProgress }: LocalFileUpload,
): Promise<void> {
  signal.throwIfAborted()
  const { promise, resolve, reject } = Promise.withResolvers<void>()
  // For no project: the editor would offer the file beside the one that its document has.
  const queue = createMediaUploadQueue({
    media: domain.getMediaContext(),
    // The editor has taken it already.
    acceptsFile: () => true,
    onUploaded: () => resolve(),
  })
  const unsubscribe = queue.subscribe(() => {
    const [item] = queue.getItems()
    if (item?.contentHash && item.contentHash !== usedHash) {
      // The service would look for the content that the document names.
      reject(new LocalMediaError('media-unreadable', `${file.name} has changed`))
    } else if (item?.state.status === 'failed') {
      reject(new LocalMediaError('upload-failed', `${file.name}: ${item.state.code}`))
    } else if (item) {
      onProgress(sentShareOf(item.state))
    }
  })
  const stop = () => reject(signal.reason)
  signal.addEventListener('abort', stop)
  queue.enqueue([file])
  try {
    await promise
  } finally {
    signal.removeEventListener('abort', stop)
    unsubscribe()
    queue.dispose()
  }
}

function sentShareOf(state: UploadState): number | null {
  if (state.status === 'uploading') return state.progress
  return state.status === 'completing' || state.status === 'uploaded' ? 1 : null
}
