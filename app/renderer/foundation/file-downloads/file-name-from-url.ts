/**
 * Names a file after its URL's decoded last path segment, or else by this default.
 */
const DEFAULT_FILE_NAME = 'video.mp4'

export function fileNameFromUrl(url: string): string {
  try {
    const segment = new URL(url, window.location.href).pathname.split('/').at(-1)
    return decodeURIComponent(segment ?? '') || DEFAULT_FILE_NAME
  } catch {
    return DEFAULT_FILE_NAME
  }
}
