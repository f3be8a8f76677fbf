import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

import type { LocalPreview } from '../local-attachment.ts'

export async function readLocalPreview(
  media: DesktopMediaFile,
  { signal }: { signal: AbortSignal },
): Promise<LocalPreview> {
  if (media.kind !== 'video') {
    const posterUrl = media.kind === 'audio' ? null : media.url
    return { durationSeconds: null, posterUrl, missingPosterCode: null }
  }
  // The engine comes with the first video, not with the page.
  const { readLocalPoster } = await import('./local-poster.ts')
  return readLocalPoster(media, { signal })
}
