/*
 * Runs the byte window against made-up sources whose bytes follow from their offsets. One source
 * is slow and fails now and then under overlapping reads, one is a local HTTP server that breaks
 * off an answer, and one counts the piecewise reads still open. Together they check that callers
 * get their own bytes, that reading in order saves requests, and that disposing the runtime ends
 * what is under way.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { expect, test, vi } from 'vitest'

import {
  createHttpRangeSource,
  createRangeRuntime,
  disposeRangeRuntime,
  withBlockCache,
} from '../bytes/index.ts'
import type { ByteSource } from '../bytes/index.ts'
import { createByteWindow } from './byte-window.ts'
import { createRandom } from './testing/random.ts'

const SIZE = 9_000_000
/**
 * The shifted term breaks the repetition every 251 bytes: offsets 0 and 251 both give 0, but 4267,
 * also a multiple of 251, gives 1.
 */
const byteAt = (offset: number): number => (offset * 7 + (offset >> 12)) % 251

test.each([1, 2, 3, 4])('reads that overlap each get their own bytes (%i)', async (seed) => {
  const random = createRandom(seed)
  let failures = 3
  const source: ByteSource = {
    id: `window ${seed}`,
    size: SIZE,
    async read({ offset, length }) {
      await new Promise((resolve) => setTimeout(resolve, random(3)))
      if (failures > 0 && random(4) === 0) {
        failures -= 1
        throw new Error('damaged')
      }
      return Uint8Array.from({ length }, (_, index) => byteAt(offset + index))
    },
  }
  const runtime = createRangeRuntime()
  const window = createByteWindow(runtime, source, SIZE)
  let at = 0
  // The callbacks run up to their first await one after another, so all reads are asked for before
  // any is answered.
  const reads = Array.from({ length: 80 }, async () => {
    at = random(5) === 0 ? random(SIZE - 400_000) : Math.min(at + random(300_000), SIZE - 400_000)
    // Later callbacks move the shared position while this one waits, so the check below needs its
    // own copy.
    const offset = at
    const length = 1 + random(400_000)
    const bytes = await window.read(offset, length).catch(() => undefined)
    const ends = bytes && [bytes.length, bytes[0], bytes.at(-1)]
    if (ends) expect(ends).toEqual([length, byteAt(offset), byteAt(offset + length - 1)])
    return ends !== undefined
  })
  // Failed reads count as undefined above; this keeps the test from passing when hardly anything
  // was checked.
  expect((await Promise.all(reads)).filter(Boolean).length).toBeGreaterThan(40)
  disposeRangeRuntime(runtime)
})

test('a file read in order comes in few answers, and whole when one is cut', async () => {
  const file = Uint8Array.from({ length: SIZE }, (_, offset) => byteAt(offset))
  let answers = 0
  let hasCut = false
  const server = createServer(({ headers }, response) => {
    const [first, last] = /(\d+)-(\d+)/.exec(headers.range!)!.slice(1).map(Number)
    const length = last! + 1 - first!
    answers += 1
    response.writeHead(206, { 'Content-Length': length })
    // Just the first answer of at least 3,000,000 bytes is cut, after 2,500,000, although its
    // header promises the full length.
    if (hasCut || length < 3_000_000) {
      response.end(file.subarray(first, last! + 1))
      return
    }
    hasCut = true
    response.write(file.subarray(first, first! + 2_500_000), () => response.destroy())
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`
  const runtime = createRangeRuntime()
  const source = withBlockCache(createHttpRangeSource({ id: 'cut', url, size: SIZE }))
  const window = createByteWindow(runtime, source, SIZE)
  for (let offset = 0; offset < SIZE; offset += 700_000) {
    const length = Math.min(700_000, SIZE - offset)
    const bytes = await window.read(offset, length)
    expect(Buffer.compare(bytes, file.subarray(offset, offset + length))).toBe(0)
  }
  expect(hasCut).toBe(true)
  // The limit is about 8.6, so 8 answers pass, while one for each piece of 1,048,576 bytes would
  // take 9.
  expect(answers).toBeLessThan(SIZE / 1_048_576)
  disposeRangeRuntime(runtime)
  server.close()
})

test('what is on its way ends with the reads it was for', async () => {
  let answers = 0
  const source: ByteSource = {
    id: 'left',
    size: SIZE,
    read: async ({ length }) => new Uint8Array(length),
    async *readPieces({ length }, pieceBytes) {
      answers += 1
      try {
        // The finally block also runs when the consumer stops early, so the count goes down for an
        // abandoned reading too.
        for (let at = 0; at < length; at += pieceBytes) yield new Uint8Array(pieceBytes)
      } finally {
        answers -= 1
      }
    },
  }
  const runtime = createRangeRuntime()
  const window = createByteWindow(runtime, withBlockCache(source), SIZE)
  for (let offset = 0; offset < SIZE / 2; offset += 1_000_000) await window.read(offset, 10)
  expect(answers).toBe(1)
  disposeRangeRuntime(runtime)
  // The generator ends asynchronously after the disposal, so the count has to be waited for.
  await vi.waitUntil(() => answers === 0, 15_000)
})
