export function createSilentVideo(preload: 'metadata' | 'auto'): HTMLVideoElement {
  return Object.assign(document.createElement('video'), { preload, muted: true, playsInline: true })
}

/** Waits for an event of the element; its error, or the signal, ends the wait with a failure. */
export function videoEvent(
  video: HTMLVideoElement,
  type: keyof HTMLVideoElementEventMap,
  failureOf: () => Error,
  signal?: AbortSignal,
): Promise<void> {
  const listening = new AbortController()
  return new Promise<void>((resolve, reject) => {
    const options = { signal: listening.signal }
    video.addEventListener(type, () => resolve(), options)
    video.addEventListener('error', () => reject(failureOf()), options)
    signal?.addEventListener('abort', () => reject(signal.reason), options)
  }).finally(() => listening.abort())
}

/** Gives the element's decoder back at once, not when it is collected. */
export function releaseVideo(video: HTMLVideoElement): void {
  video.pause()
  video.removeAttribute('src')
  video.load()
  video.remove()
}
