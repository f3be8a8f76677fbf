/*
 * Serves media files to the page by content hash. The URL's host picks the index to ask and its
 * path gives the hash; the located file's size and the request's Range header then decide status,
 * headers and bytes. A GET body is a pull-driven stream that keeps one file handle and its own
 * read position, while the other responses built here have no body. Each of them carries the CORS
 * headers, errors included.
 */
import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { APP_ORIGIN, MEDIA_HOST, UPLOAD_COPY_HOST } from '../../shared/app-origin.ts'
import { planRangeResponse } from './byte-range.ts'
import type { ByteRange } from './byte-range.ts'
import type { MediaRegistry } from './media-registry.ts'
import type { UploadCopyIndex } from './upload-copy-index.ts'

type ServedFile = { path: string; sizeBytes: number; mimeType: string }

export const UPLOAD_COPY_MIME_TYPE = 'video/mp4'

const READABLE_METHODS = ['GET', 'HEAD']

const BODY_CHUNK_BYTES = 512 * 1024

const CORS_HEADERS = {
  'Access-Control-Allow-Origin': APP_ORIGIN,
  'Access-Control-Allow-Methods': READABLE_METHODS.join(', '),
  'Access-Control-Allow-Headers': 'Range',
  'Access-Control-Expose-Headers': 'Accept-Ranges, Content-Length, Content-Range',
}

const emptyResponse = (status: number, headers: Record<string, string> = {}): Response =>
  new Response(null, { status, headers: { ...headers, ...CORS_HEADERS } })

/** Reads only as fast as the page takes the bytes, and opens the file only when it takes any. */
const streamFile = (path: string, { start, end }: ByteRange): ReadableStream<Uint8Array> => {
  let file: FileHandle | undefined
  let position = start
  // Clears `file` before waiting, so a cancel that overlaps another close finds nothing left and
  // the handle is closed once.
  const close = async (): Promise<void> => {
    const opened = file
    file = undefined
    await opened?.close()
  }
  return new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        try {
          file ??= await open(path)
          // `end` is inclusive, hence the + 1: for bytes 0 to 9 the first chunk is 10 long. Each
          // pull needs a new buffer, because the one before now belongs to the stream's reader.
          const chunk = Buffer.allocUnsafeSlow(Math.min(BODY_CHUNK_BYTES, end + 1 - position))
          const { bytesRead } = await file.read(chunk, 0, chunk.length, position)
          // The file got shorter after it was located. Without the throw `position` would stand
          // still and the stream would never reach `end`.
          if (bytesRead === 0) throw new Error(`${path} ended at byte ${position}`)
          position += bytesRead
          controller.enqueue(chunk.subarray(0, bytesRead))
          if (position <= end) return
          await close()
          controller.close()
        } catch (error) {
          await close()
          throw error
        }
      },
      cancel: close,
    },
    { highWaterMark: 0 },
  )
}

/** Answers the page's requests for registered files and upload copies, one byte range at a time. */
export const createMediaProtocolHandler = (
  registry: Pick<MediaRegistry, 'locate'>,
  uploadCopies: Pick<UploadCopyIndex, 'locate'>,
): ((request: Request) => Promise<Response>) => {
  const servedFileOf = async (address: string): Promise<ServedFile | null> => {
    const { host, pathname } = new URL(address)
    const hash = pathname.slice(1)
    if (host === MEDIA_HOST) return registry.locate(hash)
    if (host !== UPLOAD_COPY_HOST) return null
    const copy = await uploadCopies.locate(hash)
    return copy && { ...copy, mimeType: UPLOAD_COPY_MIME_TYPE }
  }

  return async ({ method, url, headers }) => {
    if (method === 'OPTIONS') return emptyResponse(204)
    if (!READABLE_METHODS.includes(method)) {
      return emptyResponse(405, { Allow: READABLE_METHODS.join(', ') })
    }
    const file = await servedFileOf(url)
    if (!file) return emptyResponse(404)
    const plan = planRangeResponse(headers.get('range'), file.sizeBytes, file.mimeType)
    // HEAD gets the same status and headers as GET, but the file is never opened for it.
    const body = method === 'GET' && plan.range ? streamFile(file.path, plan.range) : null
    return new Response(body, {
      status: plan.status,
      headers: { ...plan.headers, ...CORS_HEADERS },
    })
  }
}
