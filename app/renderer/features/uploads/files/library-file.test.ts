/*
 * Reads files of three sizes through readLibraryFile from a local HTTP server that answers ranges,
 * and compares the bytes, the name, the type and the size of the pieces.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { expect, onTestFinished, test } from 'vitest'

import { readLibraryFile } from './library-file.ts'

const MEGABYTE = 2 ** 20

// One byte, exactly one full piece, and two full pieces with a rest of 1 MiB and a byte, which
// takes three requests.
test.each([1, 4 * MEGABYTE, 9 * MEGABYTE + 1])(
  'a file of %i bytes arrives whole, in pieces that fit beside a full disk',
  async (size) => {
    const content = randomBytes(size)
    const lengths: number[] = []
    const server = createServer(({ headers }, response) => {
      const [start, end] = headers.range!.match(/\d+/g)!.map(Number)
      // The end of a range is inclusive and that of subarray is not, hence the 1. Beyond the
      // content subarray stops, so the last piece is shorter.
      const piece = content.subarray(start, end! + 1)
      lengths.push(piece.length)
      response.writeHead(206, { 'content-range': `bytes ${start}-${end}/${size}` }).end(piece)
    }).listen(0, '127.0.0.1')
    onTestFinished(() => void server.close())
    await once(server, 'listening')
    const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

    const file = await readLibraryFile({ url, mimeType: 'video/mp4', name: 'a.mp4' }, 'b.mp4')
    expect(file).toMatchObject({ name: 'b.mp4', type: 'video/mp4' })
    expect(content.equals(await file.bytes())).toBe(true)
    expect(Math.max(...lengths)).toBeLessThanOrEqual(4 * MEGABYTE)
  },
)
