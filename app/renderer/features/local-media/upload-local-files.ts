import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'
import type { MediaReference, MediaSource, StoredMedia } from '@kavrix/editor-document'

import { type Domain, type MediaRecord, toGsUrl } from '../../foundation/api/index.ts'
import { createMediaUploadQueue, type UploadItem } from '../uploads/index.ts'

export class LocalMediaError extends Error {
  override readonly name = 'LocalMediaError'
  /** The first: a file is no longer where it was on this computer. */
  readonly reason: 'media-unreadable' | 'upload-failed'

  constructor(reason: LocalMediaError['reason'], message: string) {
    super(message)
    this.reason = reason
  }
}

export type LocalFileUpload = {
  projectId: string
  domain: Domain
  library: Pick<DesktopMediaBridge, 'locate'>
  signal: AbortSignal
  /** From 0 to 1, over all files. */
  onProgress: (progress: number) => void
}

/** Sends the originals: a lighter copy would be seen in the rendered video. */
export async function uploadLocalFiles(
  references: readonly MediaReference[],
  upload: LocalFileUpload,
): Promise<StoredMedia> {
  const byHash = new Map(references.map((reference) => [hashOf(reference), reference]))
  const files = await Promise.all(
    [...byHash].map(([hash, reference]) => readLocalFile(upload.library, hash, reference)),
  )
  upload.signal.throwIfAborted()
  const records = await sendAll(files, upload)
  return new Map(
    [...byHash.keys()].map((contentHash, index): [string, MediaSource] => {
      const { mediaId, url } = records[index]!
      if (!url) throw new LocalMediaError('upload-failed', `${mediaId} has no storage URL`)
      return [contentHash, { type: 'media-storage', contentHash, url: toGsUrl(url) ?? url }]
    }),
  )
}

const hashOf = ({ source }: MediaReference) => (source.type === 'local' ? source.contentHash : '')

async function readLocalFile(
  library: LocalFileUpload['library'],
  hash: string,
  { id, name = id }: MediaReference,
): Promise<File> {
  const found = await library.locate(hash)
  const answer = found && (await fetch(found.url))
  if (!answer?.ok) throw new LocalMediaError('media-unreadable', `${name} is not on this computer`)
  // A blob of gigabytes lies on disk; a buffer would have to fit into memory.
  return new File([await answer.blob()], found!.name, { type: found!.mimeType })
}

/** A stopped upload keeps its session, and the next one of the same file goes on from there. */
async function sendAll(
  files: readonly File[],
  { projectId, domain, signal, onProgress }: LocalFileUpload,
): Promise<MediaRecord[]> {
  const { promise, resolve, reject } = Promise.withResolvers<MediaRecord[]>()
  const records = new Map<string, MediaRecord>()
  const queue = createMediaUploadQueue({
    media: domain.getMediaContext(),
    projectId,
    // The editor has taken them already.
    acceptsFile: () => true,
    onUploaded(record) {
      records.set(record.mediaId, record)
      follow()
    },
  })

  function follow(): void {
    const items = queue.getItems()
    const failed = items.find(({ state }) => state.status === 'failed')
    if (failed?.state.status === 'failed') {
      reject(new LocalMediaError('upload-failed', `${failed.file.name}: ${failed.state.code}`))
    }
    onProgress(sentShareOf(items))
    const sent = items.flatMap(({ mediaId }) => records.get(mediaId ?? '') ?? [])
    if (sent.length === files.length) resolve(sent)
  }

  const stop = () => reject(signal.reason)
  signal.addEventListener('abort', stop)
  queue.subscribe(follow)
  queue.enqueue(files)
  try {
    return await promise
  } finally {
    signal.removeEventListener('abort', stop)
    queue.dispose()
  }
}

function sentShareOf(items: readonly UploadItem[]): number {
  const total = items.reduce((sum, { file }) => sum + file.size, 0)
  const sent = items.reduce((sum, { file, state }) => {
    if (state.status === 'uploading') return sum + state.progress * file.size
    return state.status === 'completing' || state.status === 'uploaded' ? sum + file.size : sum
  }, 0)
  return total > 0 ? sent / total : 1
}
