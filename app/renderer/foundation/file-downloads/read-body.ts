/**
 * Gathers a response body piece by piece into one Blob and reports the running byte count, with a
 * null total when no usable length was announced.
 */
export type DownloadProgress = { loadedBytes: number; totalBytes: number | null }

/** Reads an answer's body into memory and reports after every piece. */
export async function readBodyWithProgress(
  answer: Response,
  onProgress: (progress: DownloadProgress) => void = () => {},
): Promise<Blob> {
  if (!answer.body) {
    const data = await answer.blob()
    onProgress({ loadedBytes: data.size, totalBytes: data.size })
    return data
  }
  // A missing header gives 0 and a malformed one NaN; both become null, so no caller divides by
  // them.
  const announced = Number(answer.headers.get('content-length'))
  const totalBytes = Number.isFinite(announced) && announced > 0 ? announced : null
  const reader = answer.body.getReader()
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let loadedBytes = 0
  try {
    for (let read = await reader.read(); !read.done; read = await reader.read()) {
      pieces.push(read.value)
      loadedBytes += read.value.length
      onProgress({ loadedBytes, totalBytes })
    }
  } catch (error) {
    // Gives up the stream without waiting. A failure to cancel is swallowed so that the first
    // error reaches the caller.
    reader.cancel().catch(() => {})
    throw error
  }
  return new Blob(pieces, { type: answer.headers.get('content-type') ?? undefined })
}
