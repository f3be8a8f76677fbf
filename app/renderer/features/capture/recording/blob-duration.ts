const PROBE_TIMEOUT_MS = 4000

/** In seconds, to a tenth. */
export async function readBlobDuration(
  blob: Blob,
  fallback: number,
  timeoutMs = PROBE_TIMEOUT_MS,
): Promise<number> {
  const { promise, resolve } = Promise.withResolvers<number>()
  const url = URL.createObjectURL(blob)
  const video = document.createElement('video')
  const timer = setTimeout(() => resolve(Number.NaN), timeoutMs)
  video.muted = true
  video.playsInline = true
  video.preload = 'metadata'
  video.onerror = () => resolve(Number.NaN)
  video.onseeked = () => resolve(video.duration)
  video.onloadedmetadata = () => {
    if (Number.isFinite(video.duration)) resolve(video.duration)
    // A file written in slices names no duration; the element learns it by going to the end.
    else video.currentTime = Number.MAX_SAFE_INTEGER
  }
  video.src = url

  const seconds = Math.round((await promise) * 10) / 10
  clearTimeout(timer)
  video.removeAttribute('src')
  video.load()
  URL.revokeObjectURL(url)
  return Number.isFinite(seconds) && seconds > 0 ? seconds : fallback
}
