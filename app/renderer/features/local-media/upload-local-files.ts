import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'
import type { MediaReference, MediaSource, StoredMedia } from '@kavrix/editor-document'

import { type Domain, type MediaRecord, toGsUrl } from '../../foundation/api/index.ts'
import { createMediaUploadQueue, type UploadState } from '../uploads/index.ts'

export class LocalMediaError extends Error {
  override readonly name = 'LocalMediaError'
  /** The first: a file is no longer as it was on this computer. */
  readonly reason: 'media-unreadable' | 'upload-failed'

  constructor(reason: LocalMediaError['reason'], message: string, options?: ErrorOptions) {
    super(message, options)
    this.reason = reason
  }
}

export type LocalFileUpload = {
  projectId: string
  domain: Domain
  library: Pick<DesktopMediaBridge, 'locate'>
  signal: AbortSignal
  /** From 0 to 1, over all files; null while one is read, before anything of it can be sent. */
  onProgress: (progress: number | null) => void
}

type LocalFile = Pick<DesktopMediaFile, 'name' | 'mimeType' | 'sizeBytes' | 'url'>

/** Sends the originals: a lighter copy would be seen in the rendered video. */
export async function uploadLocalFiles(
  references: readonly MediaReference[],
  upload: LocalFileUpload,
): Promise<StoredMedia> {
  const { library, signal, onProgress } = upload
  const byHash = new Map(references.map((reference) => [hashOf(reference), reference]))
  const files = await Promise.all(
    [...byHash].map(([hash, reference]) => locateFile(library, hash, reference)),
  )
  const totalBytes = files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0)
  const stored = new Map<string, MediaSource>()
  let doneBytes = 0
  // One after the other: while a file is being sent, the browser keeps a copy of it.
  for (const [index, contentHash] of [...byHash.keys()].entries()) {
    const file = files[index]!
    const onShare = (share: number | null) =>
      onProgress(
        share === null ? null : (doneBytes + share * file.sizeBytes) / Math.max(totalBytes, 1),
      )
    onShare(null)
    const record = await sendFile(await readFile(file, signal), { ...upload, onProgress: onShare })
    stored.set(contentHash, { type: 'media-storage', contentHash, url: storageUrlOf(record) })
    doneBytes += file.sizeBytes
  }
  return stored
}

const hashOf = ({ source }: MediaReference) => (source.type === 'local' ? source.contentHash : '')

async function locateFile(
  library: LocalFileUpload['library'],
  hash: string,
  { id, name = id }: MediaReference,
): Promise<LocalFile> {
  const found = await library.locate(hash)
  if (!found) throw new LocalMediaError('media-unreadable', `${name} is not on this computer`)
  return found
}

async function readFile({ url, name, mimeType }: LocalFile, signal: AbortSignal): Promise<File> {
  try {
    const answer = await fetch(url, { signal })
    if (!answer.ok) throw new Error(`The library answered ${answer.status}`)
    // A blob of gigabytes lies on disk; a buffer would have to fit into memory.
    return new File([await answer.blob()], name, { type: mimeType })
  } catch (cause) {
    signal.throwIfAborted()
    throw new LocalMediaError('media-unreadable', `${name} could not be read`, { cause })
  }
}

/** A stopped upload keeps its session, and the next one of the same file goes on from there. */
async function sendFile(
  file: File,
  { projectId, domain, signal, onProgress }: LocalFileUpload,
): Promise<MediaRecord> {
  signal.throwIfAborted()
  const { promise, resolve, reject } = Promise.withResolvers<MediaRecord>()
  const queue = createMediaUploadQueue({
    media: domain.getMediaContext(),
    projectId,
    // The editor has taken it already.
    acceptsFile: () => true,
    onUploaded: resolve,
  })
  const unsubscribe = queue.subscribe(() => {
    const [item] = queue.getItems()
    if (item?.state.status === 'failed') {
      reject(new LocalMediaError('upload-failed', `${file.name}: ${item.state.code}`))
    } else if (item) {
      onProgress(sentShareOf(item.state))
    }
  })
  const stop = () => reject(signal.reason)
  signal.addEventListener('abort', stop)
  queue.enqueue([file])
  try {
    return await promise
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

function storageUrlOf({ mediaId, url }: MediaRecord): string {
  if (!url) throw new LocalMediaError('upload-failed', `${mediaId} has no storage URL`)
  return toGsUrl(url) ?? url
}
