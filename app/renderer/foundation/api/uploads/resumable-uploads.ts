/*
 * Sends a file into a storage session chunk by chunk and, after a break, goes on from the offset
 * the storage reports. The opening request yields a session address, which then serves both the
 * question for the offset and the chunks themselves. Each request passes through the stall watch
 * of sendStorageRequest and each step through retryUploadStep, which decides by the error's code
 * whether to try again. Within one upload, the chunk step and the retry hook share the offset, its
 * known flag and the chunk size.
 */
import type { UploadTarget } from '@kavrix/service-records'

import { exchangeWithStorage, type StorageAnswer } from './storage-exchange.ts'
import { sendStorageRequest, type WatchedRequest } from './storage-request.ts'
import { ResumableUploadError, resumableErrorOfStatus } from './upload-errors.ts'
import { createUploadProgressTracker, type UploadProgress } from './upload-progress.ts'
import { pageSurroundings, retryUploadStep, type UploadSurroundings } from './upload-retry.ts'

const MEBIBYTE = 1_048_576
/**
 * A chunk acknowledged in less than this doubles the size of the next one; a slower chunk leaves
 * it as it is.
 */
const CHUNK_GROWTH_THRESHOLD_MS = 10_000

/**
 * minBytes must not exceed maxBytes, as the clamp applies the upper bound last. With the defaults,
 * 32 MiB halves to 16 and 8 or doubles to 64, so the size stays a multiple of 8 MiB.
 */
export type ChunkSizeRule = { initialBytes: number; minBytes: number; maxBytes: number }

const DEFAULT_CHUNK_SIZE_RULE: ChunkSizeRule = {
  initialBytes: 32 * MEBIBYTE,
  minBytes: 8 * MEBIBYTE,
  maxBytes: 64 * MEBIBYTE,
}

export type ResumableUploadOptions = {
  /** What the storage already holds. */
  offset?: number
  chunkSize?: ChunkSizeRule
  onProgress?: (progress: UploadProgress) => void
  signal?: AbortSignal
}

type Collaborators = {
  exchange?: typeof exchangeWithStorage
  surroundings?: UploadSurroundings
  now?: () => number
}

/** The transport of files into storage sessions, which keep what arrived through every break. */
export function createResumableUploads({
  exchange = exchangeWithStorage,
  surroundings = pageSurroundings,
  now = () => performance.now(),
}: Collaborators = {}) {
  const send = (request: WatchedRequest) => sendStorageRequest(exchange, request)

  // A PUT without a body and with no byte positions in its range only asks. For a file of 100
  // bytes, a 308 with the range bytes=0-41 gives 42, a 308 without a range gives 0, and a 200 or
  // 201 gives 100.
  async function heldOffset(
    url: string,
    totalBytes: number,
    signal: AbortSignal | undefined,
  ): Promise<number> {
    const headers = { 'content-range': `bytes */${totalBytes}` }
    return acknowledgedOffsetOf(await send({ method: 'PUT', url, headers, signal }), totalBytes)
  }

  return {
    /** Opens a session with the target's signed request and answers its address. */
    startResumableSession: (
      { upload }: { upload: UploadTarget },
      { signal }: { signal?: AbortSignal } = {},
    ): Promise<string> =>
      retryUploadStep(
        async () => {
          const { method, url, headers } = upload
          const { status, location } = await send({ method, url, headers, signal })
          // Thrown inside the retried step, so a 503 is tried again while a 403 ends the start at
          // once.
          if (status !== 200 && status !== 201) throw resumableErrorOfStatus(status)
          // This code is final: a session opened without an address isn't requested a second time.
          if (!location) throw new ResumableUploadError('no_session_uri', status)
          // Resolves a relative location against the request's address; an absolute one keeps its
          // own host.
          return new URL(location, url).href
        },
        { surroundings, signal },
      ),

    queryResumableOffset: (
      url: string,
      totalBytes: number,
      { signal }: { signal?: AbortSignal } = {},
    ): Promise<number> =>
      retryUploadStep(() => heldOffset(url, totalBytes, signal), { surroundings, signal }),

    /** Completes when the storage holds the whole file. */
    async uploadResumable(
      file: Blob,
      url: string,
      {
        offset: initialOffset = 0,
        chunkSize: rule = DEFAULT_CHUNK_SIZE_RULE,
        onProgress,
        signal,
      }: ResumableUploadOptions = {},
    ): Promise<void> {
      const clamped = (bytes: number) => Math.min(Math.max(bytes, rule.minBytes), rule.maxBytes)
      const progress = createUploadProgressTracker(file.size, initialOffset, onProgress)
      let chunkSize = clamped(rule.initialBytes)
      let offset = initialOffset
      // A failed chunk is never trusted: what is held is asked before anything more is sent.
      let isOffsetKnown = true

      async function sendNextChunk(): Promise<{ acknowledgedBytes: number; elapsedMs: number }> {
        // After a failure the storage may hold part of the chunk, or all of it if only the answer
        // was lost. If this question fails too, the flag stays false and the next attempt asks
        // again.
        if (!isOffsetKnown) offset = await heldOffset(url, file.size, signal)
        isOffsetKnown = true
        // The lost answer may have been that of the last chunk; without this return the next range
        // would start past the end of the file.
        if (offset >= file.size) return { acknowledgedBytes: file.size, elapsedMs: 0 }
        // end is exclusive but the header's last byte is inclusive: the first 32 MiB of a 100 MiB
        // file go out as bytes 0-33554431/104857600.
        const end = Math.min(offset + chunkSize, file.size)
        const startedAt = now()
        const answer = await send({
          method: 'PUT',
          url,
          headers: { 'content-range': `bytes ${offset}-${end - 1}/${file.size}` },
          body: file.slice(offset, end),
          signal,
          // The request counts from the start of its own body, so the offset is added to get a
          // position in the file.
          onSent: (bytes) => progress.sent(offset + bytes),
        })
        const acknowledgedBytes = acknowledgedOffsetOf(answer, file.size)
        // An answer that doesn't move the offset would have the loop send the same bytes without
        // end. As a retryable error it runs into the attempt limit instead, and makes the next
        // attempt ask for the offset.
        if (acknowledgedBytes <= offset)
          throw new ResumableUploadError('out_of_order', answer.status)
        return { acknowledgedBytes, elapsedMs: now() - startedAt }
      }

      const retryOptions = {
        surroundings,
        signal,
        onAttemptFailed: progress.reconnecting,
        // Runs after the wait, just before the next attempt, which reads both values afresh.
        // Smaller chunks mean less to send again when the connection breaks once more.
        onRetry: () => {
          isOffsetKnown = false
          chunkSize = clamped(chunkSize / 2)
        },
      }

      progress.publish()
      // An empty file has no chunk, but its session still has to be closed.
      if (file.size === 0) await retryUploadStep(() => heldOffset(url, 0, signal), retryOptions)
      while (offset < file.size) {
        // Each chunk gets its own call, so the count of failures starts at 0 again once a chunk
        // has gone through.
        const { acknowledgedBytes, elapsedMs } = await retryUploadStep(sendNextChunk, retryOptions)
        offset = acknowledgedBytes
        if (elapsedMs < CHUNK_GROWTH_THRESHOLD_MS) chunkSize = clamped(chunkSize * 2)
        progress.acknowledged(offset)
      }
    },
  }
}

/** How many bytes of the file an answer says the storage holds. */
function acknowledgedOffsetOf({ status, range }: StorageAnswer, totalBytes: number): number {
  if (status === 200 || status === 201) return totalBytes
  if (status !== 308) throw resumableErrorOfStatus(status)
  // A missing range, or one that doesn't start at byte 0, counts as nothing held.
  const last = /bytes=0-(\d+)/.exec(range ?? '')?.[1]
  return last === undefined ? 0 : Number(last) + 1
}

export const { startResumableSession, queryResumableOffset, uploadResumable } =
  createResumableUploads()
