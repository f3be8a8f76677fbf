import { readFile, writeFile } from 'node:fs/promises'

import { encoderVersion } from '@kavrix/meaning'

import type { StoredMedia } from '../media/media-record.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

const NUMBERS_OF_ONE = 512

const pathOf = ({ userId, contentHash, mediaId }: StoredMedia): string =>
  `${MEDIA_BUCKET}/transcoded/${userId}/${contentHash ?? mediaId}/meanings-${encoderVersion()}.bin`

/** What the sentences of a video mean; nothing unless that has been read. */
export async function storedMeaningsOf(
  media: StoredMedia,
  sentences: string[],
  storage: Storage,
): Promise<Float32Array[] | undefined> {
  const object = storage.get(pathOf(media))
  if (!object) return undefined
  const bytes = Uint8Array.from(await readFile(storage.fileOf(object)))
  const numbers = new Float32Array(bytes.buffer)
  const known = Array.from({ length: numbers.length / NUMBERS_OF_ONE }, (_, at) =>
    numbers.subarray(at * NUMBERS_OF_ONE, (at + 1) * NUMBERS_OF_ONE),
  )
  // Other versions may part the same talk into other sentences.
  return known.length === sentences.length ? known : undefined
}

/** Reading them takes ten seconds for an hour of talk. */
export async function storeMeanings(
  media: StoredMedia,
  meanings: Float32Array[],
  storage: Storage,
): Promise<void> {
  await storage.create(pathOf(media), 'application/octet-stream', (file) =>
    writeFile(file, meanings),
  )
}
