import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

import type { LocalPreview } from '../local-attachment.ts'

/** The engine comes with the first video, not with the page. */
const loadPosterReader = () => import('./local-poster.ts')

/** For the time in which a video is still being taken in. A failure shows when its poster is read. */
export function prepareLocalPreviews(): void {
  loadPosterReader().catch(() => {})
}

export async function readLocalPreview(
  media: DesktopMediaFile,
  { signal }: { signal: AbortSignal },
): Promise<LocalPreview> {
  if (media.kind !== 'video') {
    const posterUrl = media.kind === 'audio' ? null : media.url
    return { durationSeconds: null, posterUrl, missingPosterCode: null }
  }
  const { readLocalPoster } = await loadPosterReader()
  return readLocalPoster(media, { signal })
}
