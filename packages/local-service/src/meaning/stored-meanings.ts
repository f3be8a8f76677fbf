import { readFile, writeFile } from 'node:fs/promises'

import type { Meaning } from '@kavrix/meaning'

import type { StoredMedia } from '../media/media-record.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'

/** Of each sentence its usual likeness, how far that varies, and its direction. */
const NUMBERS_BEFORE_DIRECTION = 2
const DIRECTION = 512
const ROW = NUMBERS_BEFORE_DIRECTION + DIRECTION

const pathOf = ({ userId, contentHash, mediaId }: StoredMedia): string =>
  `${MEDIA_BUCKET}/transcoded/${userId}/${contentHash ?? mediaId}/meanings.bin`

const rowOf = ({ usual, spread, direction }: Meaning): number[] => [usual, spread, ...direction]

function meaningsIn(numbers: Float32Array): Meaning[] {
  return Array.from({ length: numbers.length / ROW }, (_, at) => {
    const [usual, spread] = numbers.subarray(at * ROW)
    const direction = numbers.subarray(at * ROW + NUMBERS_BEFORE_DIRECTION, (at + 1) * ROW)
    return { usual: usual!, spread: spread!, direction }
  })
}

/** What the sentences of a video mean; nothing unless that has been read. */
export async function storedMeaningsOf(
  media: StoredMedia,
  sentences: string[],
  storage: Storage,
): Promise<Meaning[] | undefined> {
  const object = storage.get(pathOf(media))
  if (!object) return undefined
  const bytes = Uint8Array.from(await readFile(storage.fileOf(object)))
  const known = meaningsIn(new Float32Array(bytes.buffer))
  // Other versions may part the same talk into other sentences.
  return known.length === sentences.length ? known : undefined
}

/** Reading them takes ten seconds for an hour of talk. */
export async function storeMeanings(
  media: StoredMedia,
  meanings: Meaning[],
  storage: Storage,
): Promise<void> {
  const numbers = Float32Array.from(meanings.flatMap(rowOf))
  await storage.create(pathOf(media), 'application/octet-stream', (file) =>
    writeFile(file, numbers),
  )
}
