/*
 * Reads byte ranges of a file over HTTP and finds out its size. `read` and `readPieces` both go
 * through `request`, which checks the range, sends it to the newest address of the id and turns
 * down answers that do not fit it. Such a refusal is a `RangeReadError` that tells whether another
 * try makes sense. `probeSize` goes through `ask` instead, which wants the headers alone and
 * throws the body away.
 */
import { createBodyReader } from './body-reader.ts'
import type { BodyReader } from './body-reader.ts'
import { checkRange, RangeReadError } from './byte-source.ts'
import type { ByteRange, ByteSource, ReadOptions } from './byte-source.ts'

export type HttpRangeSourceOptions = {
  id: string
  url: string
  /**
   * When given, a range that ends past it is refused before anything is sent.
   */
  size?: number
  headers?: Record<string, string>
}

/** The newest address of each id: a renewed signature serves the sources made with the old one. */
const currentUrls = new Map<string, string>()

const SIGNING_DATE = /^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/

const isRetryableStatus = (status: number): boolean =>
  status >= 500 || status === 408 || status === 429

/**
 * A signature dated 20200101T000000Z with 60 seconds has expired from 00:01:00 UTC on. An address
 * without readable signing parameters counts as not expired.
 */
const hasExpired = (url: string): boolean => {
  if (!URL.canParse(url)) return false
  const query = new URL(url).searchParams
  const date = SIGNING_DATE.exec(query.get('X-Goog-Date') ?? '')
  const seconds = query.get('X-Goog-Expires')
  if (!date || !seconds || !/^\d+$/.test(seconds)) return false
  const [year, month, day, hour, minute, second] = date.slice(1).map(Number)
  const signedAt = Date.UTC(year!, month! - 1, day, hour, minute, second)
  return Date.now() >= signedAt + Number(seconds) * 1000
}

/**
 * Files of one origin share a link. A relative address is resolved against the page where there is
 * one; what cannot be parsed gets its id as the link.
 */
const linkOf = (url: string, id: string): string => {
  const base = typeof location === 'undefined' ? undefined : location.href
  return URL.canParse(url, base) ? new URL(url, base).origin : id
}

const cancelBody = (response: Response): void => {
  response.body?.cancel().catch(() => undefined)
}

/**
 * Some servers and proxies answer with another part, whose frames would be shown and kept on disk,
 * or with all that follows, which may fill the memory.
 */
const checkPlace = (id: string, { offset, length }: ByteRange, response: Response): void => {
  const place = response.headers.get('Content-Range')
  // Other origins may keep the place to themselves, but never the length.
  const sentBytes = Number(response.headers.get('Content-Length'))
  // For offset 1024 and length 10, the answer has to start at 1024 and end before 1034. Ending
  // sooner is allowed, as at the end of a file.
  const [, first, last] = /^bytes (\d+)-(\d+)/.exec(place ?? '') ?? []
  const isAsked =
    first === undefined
      ? sentBytes <= length
      : Number(first) === offset && Number(last) < offset + length
  if (isAsked) return
  cancelBody(response)
  throw new RangeReadError(
    `HTTP range read for ${id} at byte ${offset}: the server answered with ${place ?? `${sentBytes} bytes`}`,
    { retryable: false },
  )
}

const bodyReaderOf = (id: string, { body }: Response): BodyReader => {
  if (body) return createBodyReader(body)
  throw new RangeReadError(`HTTP range read for ${id} has no body`, { retryable: false })
}

/**
 * `bytes 0-0/4096` gives 4096. The `Content-Length` counts for status 200 alone, as that of a 206
 * is the length of the part. 0 stands for unknown and fails `isSize`.
 */
const sizeOf = (response: Response): number => {
  const total = /\/(\d+)$/.exec(response.headers.get('Content-Range') ?? '')?.[1]
  if (total) return Number(total)
  return response.status === 200 ? Number(response.headers.get('Content-Length') ?? 0) : 0
}

const isTimeout = (reason: unknown): boolean =>
  reason instanceof DOMException && reason.name === 'TimeoutError'

const isSize = (size: number): boolean => Number.isSafeInteger(size) && size > 0

export const createHttpRangeSource = (options: HttpRangeSourceOptions): ByteSource => {
  const { id, url, size, headers = {} } = options
  currentUrls.set(id, url)
  const currentUrl = (): string => currentUrls.get(id) ?? url

  /** An answer that begins with the range; one of status 200 goes on after it. */
  const request = async (
    range: ByteRange,
    { signal, firstByte }: ReadOptions,
  ): Promise<Response> => {
    signal?.throwIfAborted()
    checkRange(range, size)
    // Kept for the comparison after a failure: when another source has renewed the address
    // meanwhile, the same read is worth another try.
    const usedUrl = currentUrl()
    const last = range.offset + range.length - 1
    const response = await fetch(usedUrl, {
      headers: { ...headers, Range: `bytes=${range.offset}-${last}` },
      cache: 'no-store',
      signal,
    })
    // Called before the status is looked at, so a failed answer counts as begun too.
    firstByte?.()
    const { status } = response
    if (status === 206) {
      checkPlace(id, range, response)
      return response
    }
    if (response.ok && range.offset === 0) return response
    cancelBody(response)
    if (!response.ok) {
      const isRenewable = status === 400 || status === 401 || status === 403
      throw new RangeReadError(`HTTP range read failed for ${id}: ${status}`, {
        retryable:
          isRetryableStatus(status) ||
          (isRenewable && (currentUrl() !== usedUrl || hasExpired(usedUrl))),
      })
    }
    throw new RangeReadError(
      `HTTP range read for ${id} at byte ${range.offset}: the server ignored Range and answered ${status} with the whole resource`,
      { retryable: false, code: 'range-ignored' },
    )
  }

  const read = async (range: ByteRange, readOptions: ReadOptions = {}): Promise<Uint8Array> => {
    const response = await request(range, readOptions)
    if (response.status === 206) return new Uint8Array(await response.arrayBuffer())
    const body = bodyReaderOf(id, response)
    const start = await body.read(range.length)
    // Under status 200 the rest of the file would follow, which is not wanted.
    body.cancel()
    return start
  }

  const readPieces = async function* (
    range: ByteRange,
    pieceBytes: number,
    readOptions: ReadOptions = {},
  ): AsyncGenerator<Uint8Array> {
    const body = bodyReaderOf(id, await request(range, readOptions))
    try {
      // A range of 2,500 bytes in pieces of 1,000 gives 1,000, 1,000 and 500. A piece shorter than
      // `pieceBytes` ends the loop, whether it is the regular last one or the answer was cut
      // short.
      for (let left = range.length; left > 0; left -= pieceBytes) {
        const piece = await body.read(Math.min(pieceBytes, left))
        yield piece
        if (piece.length < pieceBytes) return
      }
    } finally {
      // Runs too when the consumer leaves its loop early, which ends the download.
      body.cancel()
    }
  }

  const ask = async (init: RequestInit): Promise<Response> => {
    let response: Response
    try {
      response = await fetch(currentUrl(), { ...init, redirect: 'error' })
    } catch (error) {
      // An abort by the caller passes through unchanged, while a timeout becomes a failure that
      // may be retried.
      const isWithdrawn = init.signal?.aborted && !isTimeout(init.signal.reason)
      if (isWithdrawn) throw error
      const reason = error instanceof Error ? error.message : String(error)
      throw new RangeReadError(`HTTP size probe failed for ${id}: ${reason}`, {
        retryable: true,
        cause: error,
      })
    }
    cancelBody(response)
    if (response.ok) return response
    throw new RangeReadError(`HTTP size probe failed for ${id}: ${response.status}`, {
      retryable: isRetryableStatus(response.status),
    })
  }

  const probeSize = async ({ signal }: { signal?: AbortSignal } = {}): Promise<number> => {
    const probed = sizeOf(await ask({ headers: { ...headers, Range: 'bytes=0-0' }, signal }))
    if (isSize(probed)) return probed
    const head = await ask({ method: 'HEAD', headers, signal })
    const length = Number(head.headers.get('Content-Length') ?? 0)
    if (isSize(length)) return length
    throw new RangeReadError(
      `HTTP response for ${id} has no valid Content-Range or Content-Length size`,
      { retryable: false },
    )
  }

  return { id, link: linkOf(url, id), size, read, readPieces, probeSize }
}
