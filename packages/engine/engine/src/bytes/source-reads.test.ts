/*
 * Checks that long piecewise reads leave room on a link for ordinary range reads. The files made
 * here share one link and so count against the same limit, whatever their ids.
 */
import { expect, test } from 'vitest'

import type { ByteSource } from './byte-source.ts'
import { readSourcePieces, readSourceRange } from './source-reads.ts'

const PIECE_BYTES = 10

const createFile = (id: string): ByteSource => ({
  id,
  link: 'https://storage',
  size: 1000,
  read: async ({ length }, { firstByte } = {}) => {
    firstByte?.()
    return new Uint8Array(length)
  },
  async *readPieces(range, pieceBytes, { firstByte } = {}) {
    firstByte?.()
    for (let at = 0; at < range.length; at += pieceBytes) yield new Uint8Array(pieceBytes)
  },
})

const readOn = (id: string): AsyncGenerator<Uint8Array> =>
  readSourcePieces(
    createFile(id),
    { offset: 0, length: 1000 },
    PIECE_BYTES,
    new AbortController().signal,
  )

test('a file that is read from end to end leaves its link to the others', async () => {
  const files = Array.from({ length: 8 }, (_, number) => readOn(`long ${number}`))
  // A generator runs only once next is called, so the places are taken here: three give a piece
  // and five are done at once.
  const begun = await Promise.all(files.map((pieces) => pieces.next()))
  // A browser opens six connections to a host, and each of these keeps one.
  expect(begun.filter(({ done }) => !done).length).toBeLessThan(6)
  const later = readSourceRange(createFile('played'), { offset: 0, length: 5 })
  expect((await later).length).toBe(5)
  // Returning runs each generator's finally block, which frees its place for the read below.
  for (const pieces of files) await pieces.return(undefined)
  expect((await readOn('next').next()).value?.length).toBe(PIECE_BYTES)
})
