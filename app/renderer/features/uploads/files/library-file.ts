import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

/** With little room on the disk, the browser refuses a film as one blob, but takes it in pieces. */
const PIECE_BYTES = 4 * 2 ** 20

/** Blobs of gigabytes lie on disk; a buffer would have to fit into memory. */
export async function readLibraryFile(
  { url, mimeType, name }: Pick<DesktopMediaFile, 'url' | 'mimeType' | 'name'>,
  savedName: string,
  signal?: AbortSignal,
): Promise<File> {
  const pieces: Blob[] = []
  for (let start = 0; ; start += PIECE_BYTES) {
    const range = `bytes=${start}-${start + PIECE_BYTES - 1}`
    const answer = await fetch(url, { headers: { range }, signal })
    if (!answer.ok) throw new Error(`The library answered ${answer.status} when reading ${name}`)
    pieces.push(await answer.blob())
    const size = Number(answer.headers.get('content-range')?.split('/')[1])
    const isLast = answer.status !== 206 || start + PIECE_BYTES >= size
    if (isLast) return new File(pieces, savedName, { type: mimeType })
  }
}
