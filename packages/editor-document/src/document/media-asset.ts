/*
 * Describes an opened medium by kind: audio has no picture size, and images and GIFs carry no
 * duration.
 */
import type { Tick } from '../time.ts'

type PictureSize = { width: number; height: number }

/** What the edits know of an opened medium. */
export type MediaAsset =
  | ({ kind: 'video'; assetId: string; durationTicks: Tick; hasAudio: boolean } & PictureSize)
  | { kind: 'audio'; assetId: string; durationTicks: Tick }
  | ({ kind: 'lottie'; assetId: string; durationTicks: Tick } & PictureSize)
  | ({ kind: 'image' | 'gif'; assetId: string } & PictureSize)
