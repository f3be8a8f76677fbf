/*
 * Puts every opened medium under one union and lets callers ask for its length and its sound
 * without knowing its kind. Videos carry no kind field, so both questions go through the type
 * guard first, which leaves only media that have one.
 */
import type { Tick } from '@kavrix/editor-document'

import { audioSourceOfIndex, mediaSpanTicks } from '../containers/index.ts'
import type { AudioSampleSource, VideoAsset } from '../containers/index.ts'
import type { PictureAsset } from '../pictures/index.ts'

export type AudioAsset = {
  kind: 'audio'
  assetId: string
  durationTicks: Tick
  audioSource: AudioSampleSource
}

/** What the Lottie loader gives. */
export type LoadedLottie = {
  kind: 'lottie'
  data: unknown
  width: number
  height: number
  durationSeconds: number
}

export type LottieAsset = LoadedLottie & { assetId: string; durationTicks: Tick }

/** Videos are the ones without a kind. */
export type OpenedMedia = VideoAsset | AudioAsset | PictureAsset | LottieAsset

export const isOpenedVideo = (media: OpenedMedia): media is VideoAsset => !('kind' in media)

export const mediaLengthTicks = (media: OpenedMedia): Tick =>
  isOpenedVideo(media) ? mediaSpanTicks(media) : media.durationTicks

/** The sound of a medium, if it has any. */
export const audioSourceOf = (media: OpenedMedia): AudioSampleSource | undefined => {
  // Videos go first, as kind can only be read on the narrowed type; pictures and Lotties end as
  // undefined.
  if (isOpenedVideo(media)) return audioSourceOfIndex(media, media.assetId)
  return media.kind === 'audio' ? media.audioSource : undefined
}
