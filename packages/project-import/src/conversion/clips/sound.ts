/*
 * Reads a saved clip's volume, mute flag and fades into an audio track for the given asset.
 */
import type { AudioFade, AudioTrack } from '@kavrix/editor-document'
import { convertFadeCurve } from '@kavrix/engine/catalogue'

import { expectSavedNumber, toTicks } from '../../saved-values.ts'
import type { ClipSource } from './clip-source.ts'

/**
 * The gain is set even if no volume was saved, so readMedia can test its range without a fallback.
 */
export function readClipSound(source: ClipSource, assetId: string): AudioTrack & { gain: number } {
  const gain = expectSavedNumber(source.clip.volume ?? 1, 'clip volume')
  const fadeIn = readFade(source, 'volumeFadeIn')
  const fadeOut = readFade(source, 'volumeFadeOut')
  const muted = source.clip.muted === true
  return { assetId, gain, muted, ...(fadeIn && { fadeIn }), ...(fadeOut && { fadeOut }) }
}

function readFade(
  { clip, note }: ClipSource,
  fade: 'volumeFadeIn' | 'volumeFadeOut',
): AudioFade | undefined {
  const seconds = clip[`${fade}Duration`] ?? 0
  if (seconds === 0) return undefined
  const curve = String(clip[`${fade}Curve`] ?? 'tri')
  const easing = convertFadeCurve(curve, ({ code, message }) =>
    note(code, `.${fade}Curve`, message, { curve }),
  )
  // Without an easing the whole fade is left out, and its duration is then not checked either.
  return easing && { durationTicks: toTicks(expectSavedNumber(seconds, 'fade duration')), easing }
}
