import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { parseRangeHeader } from './byte-range.ts'
import { createMediaProtocolHandler } from './media-protocol.ts'

/**
 * Both ends are inclusive, as in the header itself.
 */
const partial = (start: number, end: number) => ({ kind: 'partial', range: { start, end } })
const WHOLE = { kind: 'whole' }
const UNSATISFIABLE = { kind: 'unsatisfiable' }

// A range that is well formed but holds no byte of the file is unsatisfiable, while a header that
// is malformed, backwards or in several parts is ignored and gives the whole file. Ends past the
// file are cut to its last byte, and "-500" of 100 bytes means all of them. 9007199254740992 is
// the first integer beyond the exactly safe ones, so it counts as unreadable.
test.each([
  [null, 100, WHOLE],
  ['bytes=0-0', 1, partial(0, 0)],
  [' bytes=007-19\r\n', 100, partial(7, 19)],
  ['bytes=90-', 100, partial(90, 99)],
  ['bytes=0-999999', 100, partial(0, 99)],
  ['bytes=-30', 100, partial(70, 99)],
  ['bytes=-500', 100, partial(0, 99)],
  ['bytes=100-', 100, UNSATISFIABLE],
  ['bytes=0-', 0, UNSATISFIABLE],
  ['bytes=-0', 100, UNSATISFIABLE],
  ['bytes=-5', 0, UNSATISFIABLE],
  ['bytes=5-2', 100, WHOLE],
  ['bytes=-', 100, WHOLE],
  ['bytes=0-1,5-6', 100, WHOLE],
  ['Bytes=0-1', 100, WHOLE],
  ['bytes=0 - 1', 100, WHOLE],
  ['bytes=9007199254740992-', 100, WHOLE],
  ['bytes=-9007199254740992', 100, WHOLE],
])('%j of %i bytes', (header, size, expected) => {
  expect(parseRangeHeader(header, size)).toEqual(expected)
})

const SIZE = 3_000_000
/**
 * Neighbouring bytes differ and the pattern repeats only after 251 of them, so a stream that
 * starts a few bytes off does not compare equal.
 */
const content = Buffer.from(Array.from({ length: SIZE }, (_, index) => (index * 31) % 251))

const openMedia = async () => {
  const folder = await temporaryFolder()
  const path = join(folder, 'video.mov')
  await writeFile(path, content)
  const empty = join(folder, 'empty.mov')
  await writeFile(empty, '')
  const record = { hash: 'h', name: 'n', kind: 'video' as const, mimeType: 'video/quicktime' }
  const fileOf = (filePath: string, sizeBytes: number) => ({
    ...record,
    path: filePath,
    sizeBytes,
    url: '',
  })
  const files = new Map([
    ['video', fileOf(path, SIZE)],
    ['empty', fileOf(empty, 0)],
  ])
  const copy = { hash: 'copy', path, sizeBytes: SIZE, width: 2, height: 2, madeForShortSide: 720 }
  const original = { hash: 'video', width: 2, height: 2, fps: 30, sizeBytes: SIZE }
  // The first lookup serves "media" addresses and the second "upload-copy" ones. Each knows only
  // its own hashes, so "video" is not found as an upload copy.
  const handle = createMediaProtocolHandler(
    { locate: async (hash) => files.get(hash) ?? null },
    { locate: async (hash) => (hash === 'copy' ? { ...copy, original } : null) },
  )
  const ask = (address: string, init?: RequestInit) =>
    handle(new Request(`kvmedia://${address}`, init))
  return { ask, path }
}

test('a range of a file is streamed to the page', async () => {
  const { ask } = await openMedia()
  // Holds 2000999 - 1000 + 1 = 2,000,000 bytes, because the last position is included.
  const headers = { Range: 'bytes=1000-2000999' }
  // The query must not become part of the hash that is looked up.
  const response = await ask('media/video?x=1', { headers })
  expect(response.status).toBe(206)
  expect(Object.fromEntries(response.headers)).toEqual({
    'accept-ranges': 'bytes',
    'access-control-allow-headers': 'Range',
    'access-control-allow-methods': 'GET, HEAD',
    'access-control-allow-origin': 'app://kavrix',
    'access-control-expose-headers': 'Accept-Ranges, Content-Length, Content-Range',
    'content-length': '2000000',
    'content-range': `bytes 1000-2000999/${SIZE}`,
    'content-type': 'video/quicktime',
  })
  const bytes = Buffer.from(await response.arrayBuffer())
  // `subarray` excludes its end, hence one more than in the header.
  expect(bytes.equals(content.subarray(1000, 2_001_000))).toBe(true)

  // HEAD answers with the status and length that GET would give, but without a body.
  const head = await ask('media/video', { method: 'HEAD', headers })
  expect(head.status).toBe(206)
  expect(head.headers.get('content-length')).toBe('2000000')
  expect(head.body).toBeNull()
})

test('whole files, empty files and ranges past the end', async () => {
  const { ask } = await openMedia()
  const copy = await ask('upload-copy/copy')
  // The copy's record has no type and its path ends in ".mov", so the type comes from neither.
  expect(copy.headers.get('content-type')).toBe('video/mp4')
  expect(Buffer.from(await copy.arrayBuffer()).equals(content)).toBe(true)

  const empty = await ask('media/empty')
  // An empty file asked for without a range is a success, though it has no body to stream.
  expect([empty.status, empty.headers.get('content-length'), empty.body]).toEqual([200, '0', null])

  // The last byte is at SIZE - 1, so this range begins just past it. The answer then gives the
  // size alone, with an asterisk for the range.
  const past = await ask('media/video', { headers: { range: `bytes=${SIZE}-` } })
  expect([past.status, past.headers.get('content-range'), past.body]).toEqual([
    416,
    `bytes */${SIZE}`,
    null,
  ])
})

test('everything else is refused with the headers that let the page see it', async () => {
  const { ask } = await openMedia()
  // Checks what all refusals share, and returns what differs between them.
  const statusOf = async (address: string, method = 'GET') => {
    const response = await ask(address, { method })
    expect(response.headers.get('access-control-allow-origin')).toBe('app://kavrix')
    expect(response.body).toBeNull()
    return [response.status, response.headers.get('allow')]
  }
  expect(await statusOf('media/video', 'OPTIONS')).toEqual([204, null])
  expect(await statusOf('media/video', 'PUT')).toEqual([405, 'GET, HEAD'])
  // An unknown hash, a path with a part too many, a hash of the other kind, and an unknown kind.
  for (const address of ['media/none', 'media/video/more', 'upload-copy/video', 'other/video']) {
    expect(await statusOf(address)).toEqual([404, null])
  }
})

test('a file that disappears ends the stream with an error', async () => {
  const { ask, path } = await openMedia()
  const response = await ask('media/video')
  // The response with its status is already there, so the failure can only reach the page through
  // the body. It must reject instead of ending early as if the file were complete.
  await rm(path)
  await expect(response.arrayBuffer()).rejects.toThrow()
})
