/*
 * Hashes files away from the page's thread; handlers await their work, so several requests can
 * overlap and their replies mix, and the `id` tells them apart.
 */
import type { FileHashReply, FileHashRequest } from './file-hash-messages.ts'
import { hashFileContent } from './hash-file-content.ts'

const reply = (message: FileHashReply) => self.postMessage(message)

self.addEventListener('message', async ({ data }: MessageEvent<FileHashRequest>) => {
  const { id, file } = data
  try {
    const contentHash = await hashFileContent(file, (hashedFraction) =>
      reply({ id, hashedFraction }),
    )
    reply({ id, contentHash })
  } catch (error) {
    reply({ id, error: error instanceof Error ? error.message : String(error) })
  }
})
