const METADATA_TIMEOUT_MS = 15_000

export type RenderedVideoFacts = { width: number; height: number; durationSeconds: number }

export function readRenderedVideoFacts(url: string): Promise<RenderedVideoFacts | null> {
  const video = Object.assign(document.createElement('video'), { muted: true, preload: 'metadata' })
  const { promise, resolve } = Promise.withResolvers<RenderedVideoFacts | null>()
  const timer = setTimeout(resolve, METADATA_TIMEOUT_MS, null)
  video.addEventListener('error', () => resolve(null))
  video.addEventListener('loadedmetadata', () => {
    const { videoWidth: width, videoHeight: height, duration: durationSeconds } = video
    resolve(Number.isFinite(durationSeconds) ? { width, height, durationSeconds } : null)
  })
  video.src = url
  return promise.finally(() => {
    clearTimeout(timer)
    // Releases the connection.
    video.removeAttribute('src')
    video.load()
  })
}
