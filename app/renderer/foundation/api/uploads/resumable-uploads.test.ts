import { expect, test } from 'vitest'

import { createResumableUploads } from './resumable-uploads.ts'
import type { StorageAnswer, StorageRequest } from './storage-exchange.ts'
import type { UploadProgress } from './upload-progress.ts'

const MIB = 1_048_576
const SESSION = 'https://storage.test/session'

type Held = { bytes: number; size: number }

/** Answers like storage that keeps every byte, until a script says otherwise. */
function storageOf(
  size: number,
  script: (held: Held, call: number) => StorageAnswer | Error | void,
) {
  const held = { bytes: 0, size }
  const ranges: string[] = []
  const waits: number[] = []
  const isAttended = { isVisible: true, isOnline: true }
  let time = 0

  const holding = (): StorageAnswer =>
    held.bytes >= size
      ? { status: 200, location: null, range: null }
      : { status: 308, location: null, range: held.bytes ? `bytes=0-${held.bytes - 1}` : null }

  const uploads = createResumableUploads({
    now: () => time,
    surroundings: {
      isVisible: () => isAttended.isVisible,
      isOnline: () => isAttended.isOnline,
      untilOnline: async () => {},
      wait: async (milliseconds) => void waits.push(milliseconds),
    },
    exchange: async ({ headers, body, onSent }: StorageRequest) => {
      ranges.push(headers['content-range'] ?? '')
      const outcome = script(held, ranges.length)
      if (outcome instanceof Error) throw outcome
      if (outcome) return outcome
      time += 1_000
      onSent(body?.size ?? 0)
      if (body) held.bytes += body.size
      return holding()
    },
  })
  return { uploads, ranges, waits, isAttended }
}

const answer = (status: number, range: string | null = null) => ({ status, location: null, range })

test('sends growing chunks and reports what the storage confirmed', async () => {
  const { uploads, ranges } = storageOf(100 * MIB, () => {})
  const reports: UploadProgress[] = []
  const file = new Blob([new Uint8Array(100 * MIB)])

  await uploads.uploadResumable(file, SESSION, { onProgress: (report) => reports.push(report) })

  expect(ranges).toEqual([
    `bytes 0-${32 * MIB - 1}/${100 * MIB}`,
    `bytes ${32 * MIB}-${96 * MIB - 1}/${100 * MIB}`,
    `bytes ${96 * MIB}-${100 * MIB - 1}/${100 * MIB}`,
  ])
  expect(reports[0]).toMatchObject({ acknowledgedBytes: 0, sentBytes: 0, isReconnecting: false })
  expect(reports.at(-1)).toMatchObject({ acknowledgedBytes: 100 * MIB, sentBytes: 100 * MIB })
})

const SMALL_CHUNKS = { initialBytes: 8, minBytes: 2, maxBytes: 8 }

test('after a failure asks what is held and goes on from there with smaller chunks', async () => {
  const { uploads, ranges, waits } = storageOf(20, (held, call) => {
    if (call !== 2) return undefined
    held.bytes = 11
    return answer(503)
  })
  const reports: UploadProgress[] = []

  await uploads.uploadResumable(new Blob(['x'.repeat(20)]), SESSION, {
    chunkSize: SMALL_CHUNKS,
    onProgress: (report) => reports.push(report),
  })

  expect(ranges).toEqual([
    'bytes 0-7/20',
    'bytes 8-15/20',
    'bytes */20',
    'bytes 11-14/20',
    'bytes 15-19/20',
  ])
  expect(waits).toEqual([1_000])
  expect(reports.filter(({ isReconnecting }) => isReconnecting)).toHaveLength(1)
})

test('gives up a storage that answers but keeps nothing', async () => {
  const { uploads, waits } = storageOf(20, () => answer(308))
  await expect(uploads.uploadResumable(new Blob(['x'.repeat(20)]), SESSION)).rejects.toMatchObject({
    code: 'out_of_order',
    status: 308,
  })
  expect(waits).toEqual([1, 2, 5, 15, 30, 60, 60, 60, 60].map((seconds) => seconds * 1_000))
})

test('closes the session of an empty file', async () => {
  const { uploads, ranges } = storageOf(0, () => {})
  await uploads.uploadResumable(new Blob([]), SESSION)
  expect(ranges).toEqual(['bytes */0'])
})

test('failures of a page that is hidden or offline never end an upload', async () => {
  const { uploads, waits, isAttended } = storageOf(4, (_held, call) => {
    isAttended.isVisible = call % 2 === 0
    isAttended.isOnline = !isAttended.isVisible
    return call < 50 ? new TypeError('offline') : undefined
  })
  await uploads.uploadResumable(new Blob(['four']), SESSION)
  expect(new Set(waits)).toEqual(new Set([1_000]))
  expect(waits).toHaveLength(49)
})

test.each([
  [404, 'session_expired'],
  [410, 'session_expired'],
  [403, 'rejected'],
  [413, 'rejected'],
])('status %i ends an upload at once', async (status, code) => {
  const { uploads, waits } = storageOf(4, () => answer(status))
  const ended = { name: 'ResumableUploadError', code, status }
  await expect(uploads.queryResumableOffset(SESSION, 4)).rejects.toMatchObject(ended)
  await expect(uploads.uploadResumable(new Blob(['four']), SESSION)).rejects.toMatchObject(ended)
  expect(waits).toEqual([])
})

test('opens a session at the address the storage names', async () => {
  const upload = {
    url: 'https://storage.test/bucket/file?signature=s',
    method: 'POST',
    headers: { 'x-goog-resumable': 'start' },
    expiresAt: '',
  }
  const opened = (status: number, location: string | null) =>
    storageOf(0, () => ({ status, location, range: null })).uploads.startResumableSession({
      upload,
    })

  await expect(opened(201, 'file?upload_id=7')).resolves.toBe(
    'https://storage.test/bucket/file?upload_id=7',
  )
  await expect(opened(200, null)).rejects.toMatchObject({ code: 'no_session_uri', status: 200 })
  await expect(opened(308, 'elsewhere')).rejects.toMatchObject({ code: 'rejected' })
})

test('an abort ends the upload with its reason, not with an upload error', async () => {
  const leaving = new AbortController()
  const { uploads } = storageOf(4, () => {
    leaving.abort(new Error('The user left'))
    return answer(503)
  })
  await expect(
    uploads.uploadResumable(new Blob(['four']), SESSION, { signal: leaving.signal }),
  ).rejects.toThrow('The user left')
})
