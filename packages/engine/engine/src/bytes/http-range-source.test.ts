/*
 * Checks the HTTP source against local servers, since its rules hang on real status codes and
 * headers. `serve` starts a server for one test, `serveRanges` answers as asked, and `answerWith`
 * sends the whole file under a fixed status. After the test, its servers are closed.
 */
import { createServer } from 'node:http'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

import { afterEach, expect, test } from 'vitest'

import { createHttpRangeSource } from './http-range-source.ts'

/**
 * The pattern repeats every 251 bytes, so the bytes at round offsets differ: byte 0 is 0 and byte
 * 1024 is 20. A read from the wrong place would show.
 */
const FILE = Uint8Array.from({ length: 4096 }, (_, index) => index % 251)

const closing: (() => void)[] = []
afterEach(() => {
  for (const close of closing.splice(0)) close()
})

const serve = async (
  answer: (request: IncomingMessage, response: ServerResponse) => void,
): Promise<string> => {
  const server = createServer(answer)
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  closing.push(() => {
    // Connections that `fetch` keeps alive would otherwise hold up the closing of the server.
    server.closeAllConnections()
    server.close()
  })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/clip.mp4`
}

const serveRanges = (request: IncomingMessage, response: ServerResponse): void => {
  const [first, last] = /bytes=(\d+)-(\d+)/
    .exec(request.headers.range ?? '')!
    .slice(1)
    .map(Number)
  response.writeHead(206, { 'Content-Range': `bytes ${first}-${last}/${FILE.length}` })
  // The last byte in the header is inclusive and the end of `subarray` is not: `bytes=1000-1004`
  // yields 5 bytes.
  response.end(FILE.subarray(first, last! + 1))
}

const answerWith =
  (status: number) =>
  (_: IncomingMessage, response: ServerResponse): void => {
    response.writeHead(status).end(FILE)
  }

test('reads ranges and learns the size from one of them', async () => {
  const source = createHttpRangeSource({ id: 'clip', url: await serve(serveRanges) })
  expect(await source.read({ offset: 1000, length: 5 })).toEqual(FILE.slice(1000, 1005))
  expect(await source.probeSize!()).toBe(4096)
})

test('a server that ignores ranges can only serve the start', async () => {
  const source = createHttpRangeSource({ id: 'whole', url: await serve(answerWith(200)) })
  expect(await source.read({ offset: 0, length: 100 })).toEqual(FILE.slice(0, 100))
  await expect(source.read({ offset: 1024, length: 10 })).rejects.toMatchObject({
    code: 'range-ignored',
    retryable: false,
  })
})

// The request is for bytes 1024 to 1033. The first answer starts elsewhere, the second starts
// right but runs on, and the third names no place but announces 4096 bytes where 10 were wanted.
test.each([
  ['another place', 'bytes 0-9/4096', { 'Content-Range': 'bytes 0-9/4096' }],
  ['all that follows', 'bytes 1024-4095/4096', { 'Content-Range': 'bytes 1024-4095/4096' }],
  ['more, without a word about its place,', '4096 bytes', { 'Content-Length': '4096' }],
])('%s of the file is not taken for the bytes asked for', async (_, place, headers) => {
  const url = await serve((_request, response) => {
    response.writeHead(206, headers).end(FILE)
  })
  const source = createHttpRangeSource({ id: 'odd-range', url })
  await expect(source.read({ offset: 1024, length: 10 })).rejects.toMatchObject({
    message: `HTTP range read for odd-range at byte 1024: the server answered with ${place}`,
    retryable: false,
  })
})

// The `*` in place of the total leaves the first probe without a size, so the `HEAD` answer
// decides.
test('the size is asked for again when a range answer does not tell it', async () => {
  const url = await serve((request, response) => {
    if (request.method === 'HEAD') response.writeHead(200, { 'Content-Length': 77 }).end()
    else response.writeHead(206, { 'Content-Range': 'bytes 0-0/*' }).end('x')
  })
  expect(await createHttpRangeSource({ id: 'odd', url }).probeSize!()).toBe(77)
})

// The first signature ran out one minute into 2020, so a renewed address may help. The second
// lasts some 285 years from then, so its refusal is final.
test.each([
  ['a busy server', 503, '', true],
  ['a missing file', 404, '', false],
  ['an expired signature', 403, '?X-Goog-Date=20200101T000000Z&X-Goog-Expires=60', true],
  ['a refused signature', 403, '?X-Goog-Date=20200101T000000Z&X-Goog-Expires=9000000000', false],
])('%s (%i) is worth another try: %s', async (name, status, query, retryable) => {
  const url = `${await serve(answerWith(status))}${query}`
  const source = createHttpRangeSource({ id: name, url })
  const failure = { message: `HTTP range read failed for ${name}: ${status}`, retryable }
  await expect(source.read({ offset: 0, length: 1 })).rejects.toMatchObject(failure)
})

test('a renewed address redirects sources made with the old one', async () => {
  const old = createHttpRangeSource({ id: 'renewed', url: await serve(answerWith(403)) })
  createHttpRangeSource({ id: 'renewed', url: await serve(serveRanges) })
  expect(await old.read({ offset: 3, length: 2 })).toEqual(FILE.slice(3, 5))
})
