/*
 * Reads the release that a feed announces and downloads its archive. The announced size and digest
 * go from the parsed release into downloadRelease, which compares them before the file gets its
 * final name.
 */
import { createHash } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'

import { z } from 'zod'

/**
 * The digest must be lowercase, as it is compared with Node's lowercase hex text.
 */
const releaseSchema = z.object({
  version: z.string().regex(/^\d+\.\d+\.\d+(-[\w.]+)?$/),
  /** The application's folder as a compressed tar archive. */
  url: z.url(),
  sha256: z.string().regex(/^[0-9a-f]{64}$/),
  sizeBytes: z.int().min(1),
})

export type Release = z.output<typeof releaseSchema>

const successful = async (url: string): Promise<Response> => {
  // fetch also resolves for a 404 or 500, so the status is checked here.
  const response = await fetch(url, { cache: 'no-store' })
  if (!response.ok) throw new Error(`${url} answered ${response.status}`)
  return response
}

export const fetchLatestRelease = async (feedUrl: string): Promise<Release> =>
  releaseSchema.parse(await (await successful(feedUrl)).json())

/** The archive reaches its path only when it is whole and is the one that the feed announced. */
export const downloadRelease = async (
  { url, sha256, sizeBytes }: Release,
  path: string,
  onProgress: (downloadedBytes: number) => void,
): Promise<void> => {
  const partialPath = `${path}.download`
  const digest = createHash('sha256')
  let downloadedBytes = 0
  try {
    const { body } = await successful(url)
    if (!body) throw new Error(`${url} answered without content`)
    const checked = async function* (pieces: AsyncIterable<Uint8Array>) {
      for await (const piece of pieces) {
        downloadedBytes += piece.length
        // With 10 bytes announced and two pieces of 6, the count reaches 12: the second piece is
        // not written and the size comparison below fails.
        if (downloadedBytes > sizeBytes) break
        digest.update(piece)
        onProgress(downloadedBytes)
        yield piece
      }
    }
    await pipeline(body, checked, createWriteStream(partialPath))
    if (downloadedBytes !== sizeBytes || digest.digest('hex') !== sha256) {
      throw new Error(`${url} is not the release that was announced`)
    }
    await rename(partialPath, path)
  } catch (error) {
    // The force option keeps a missing partial file from hiding the first error.
    await rm(partialPath, { force: true })
    throw error
  }
}
