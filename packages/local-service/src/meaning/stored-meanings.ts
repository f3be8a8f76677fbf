import { readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'

import type { Reader } from '@kavrix/meaning'
import { ofEachText } from '@kavrix/request-reader'

import type { StoredMedia } from '../media/media-record.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

const NUMBERS_OF_ONE = 512

const pathOf = ({ userId, contentHash, mediaId }: StoredMedia, { version }: Reader): string =>
  `${MEDIA_BUCKET}/transcoded/${userId}/${contentHash ?? mediaId}/meanings-${version}.bin`

/** People write about a few films at a time, and each message asks for them again, as two readers know them. */
const MOST_KEPT = 16

const meaningsIn = ofEachText(MOST_KEPT, (file): Float32Array[] => {
  const numbers = new Float32Array(Uint8Array.from(readFileSync(file)).buffer)
  return Array.from({ length: numbers.length / NUMBERS_OF_ONE }, (_, at) =>
    numbers.subarray(at * NUMBERS_OF_ONE, (at + 1) * NUMBERS_OF_ONE),
  )
})

/** What the sentences of a video mean; nothing unless that has been read. */
export function storedMeaningsOf(
  media: StoredMedia,
  sentences: string[],
  reader: Reader,
  storage: Storage,
): Float32Array[] | undefined {
  const object = storage.get(pathOf(media, reader))
  if (!object) return undefined
  const known = meaningsIn(storage.fileOf(object))
  // Other versions may part the same talk into other sentences.
  return known.length === sentences.length ? known : undefined
}

/** Reading them takes a few seconds for an hour of talk. */
export async function storeMeanings(
  media: StoredMedia,
  meanings: Float32Array[],
  reader: Reader,
  storage: Storage,
): Promise<void> {
  await storage.create(pathOf(media, reader), 'application/octet-stream', (file) =>
    writeFile(file, meanings),
  )
}
