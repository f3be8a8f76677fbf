/*
 * Checks the hashing directly and through the real worker, against fixed digests and by comparing
 * the two ways of reading a file with each other.
 */
import { expect, test } from 'vitest'

import { type FileHashReply, hashFileContent, startFileHashWorker } from './index.ts'

// As the xxhsum program prints them.
const DIGEST_OF_NOTHING = '99aa06d3014798d86001c324468d497f'
const DIGEST_OF_KAVRIX = '2af65792dd581c5dd891943b9c77107b'

function sizedFile(bytes: number): Blob {
  // The pattern repeats every 251 bytes, which does not divide the slice size, so slices differ
  // and a swapped or repeated one would change the digest.
  return new Blob([new Uint8Array(bytes).map((_, index) => index % 251)])
}

test('an empty file has the digest of no bytes and no progress', async () => {
  const progress: number[] = []
  expect(await hashFileContent(new Blob(), (done) => progress.push(done))).toBe(DIGEST_OF_NOTHING)
  expect(progress).toEqual([])
})

test('a file without a stream is read in slices and gets the same digest', async () => {
  const file = sizedFile(40 * 2 ** 20)
  const progress: number[] = []
  // Leaving out `stream` forces the path that slices. `slice` has to be bound, because a Blob
  // method fails when called on another object.
  const sliced = { size: file.size, slice: file.slice.bind(file) }
  const digest = await hashFileContent(sliced, (done) => progress.push(done))
  // 40 MiB are read as 16, 16 and 8 MiB, which gives 16/40, 32/40 and 40/40.
  expect(progress).toEqual([0.4, 0.8, 1])
  expect(await hashFileContent(file)).toBe(digest)
})

test('the worker tells its requests apart and answers a failed one', async () => {
  const worker = startFileHashWorker()
  const replies: FileHashReply[] = []
  worker.addEventListener('message', ({ data }) => replies.push(data))
  worker.postMessage({ id: 1, file: new Blob(['Kavrix']) })
  worker.postMessage({ id: 2, file: new Blob() })
  // Reading the size of null throws inside the worker's `try`, which produces the error reply.
  worker.postMessage({ id: 3, file: null })
  // Leaves the final replies, one for each request. They may come in any order, so they are looked
  // up and not compared by position.
  const results = () => replies.filter((reply) => !('hashedFraction' in reply))
  await expect.poll(() => results().length).toBe(3)
  worker.terminate()
  expect(results()).toContainEqual({ id: 1, contentHash: DIGEST_OF_KAVRIX })
  expect(results()).toContainEqual({ id: 2, contentHash: DIGEST_OF_NOTHING })
  expect(results()).toContainEqual({ id: 3, error: expect.any(String) })
  expect(replies).toContainEqual({ id: 1, hashedFraction: 1 })
})
