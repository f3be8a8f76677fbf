/*
 * Opens one medium by its kind. Video and audio are read through a source of byte ranges, while
 * pictures and animations are fetched with plain requests. Failures are not caught here but reach
 * the caller as rejections.
 */
import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { MediaReference } from '@kavrix/editor-document'

import { createHttpRangeSource, isDataUrl, openDataSource } from '../bytes/index.ts'
import { openAudioAsset, openVideoIndex } from '../containers/index.ts'
import { openPictureFrames } from '../pictures/index.ts'
import type { LoadedLottie, OpenedMedia } from './opened-media.ts'

/** Where the bytes of a medium are. */
export type MediaLocation = { url: string; size?: number; version?: string }

export type LoadLottieAsset = (
  url: string,
  loadJson: (url: string) => Promise<unknown>,
) => Promise<LoadedLottie>

const fetchMedia = async (url: string, signal: AbortSignal | undefined): Promise<Response> => {
  const response = await fetch(url, { signal })
  // A fetch also succeeds for an answer such as 404, whose body would otherwise be read as the
  // medium.
  if (!response.ok) throw new Error(`Media request failed: ${response.status}`)
  return response
}

export const openMediaWith = async (
  loadLottieAsset: LoadLottieAsset,
  { id: assetId, kind }: Pick<MediaReference, 'id' | 'kind'>,
  { url, size, version }: MediaLocation,
  signal?: AbortSignal,
): Promise<OpenedMedia> => {
  // A version replaces the address as the key, and an empty one counts as none.
  const key = version || url
  const openRanges = async () => {
    const source = isDataUrl(url)
      ? await openDataSource(url)
      : createHttpRangeSource({ id: key, url, size })
    // The key is taken from the source, because one made from a data address is not given the key
    // above.
    return { assetId, key: source.id, signal, source }
  }
  switch (kind) {
    case 'video':
      return openVideoIndex(await openRanges())
    case 'audio': {
      const audioSource = await openAudioAsset(await openRanges())
      return { kind, assetId, durationTicks: audioSource.durationTicks, audioSource }
    }
    case 'image':
    case 'gif': {
      // Uses the signal that openPictureFrames passes in, so that function decides when a fetch is
      // withdrawn. The caller's signal is handed to it separately.
      const load = async (withdrawal: AbortSignal): Promise<Blob> =>
        (await fetchMedia(url, withdrawal)).blob()
      return openPictureFrames(assetId, load, kind, key, signal)
    }
    case 'lottie': {
      const loadJson = async (address: string): Promise<unknown> =>
        (await fetchMedia(address, signal)).json()
      const lottie = await loadLottieAsset(url, loadJson)
      // Seconds may fall between two ticks, so the product is rounded to a whole one.
      const durationTicks = Math.round(lottie.durationSeconds * TICKS_PER_SECOND)
      return { ...lottie, assetId, durationTicks }
    }
  }
}
