import { readVideoSample, sampleOfFrame } from '../../containers/index.ts'
import type { VideoAsset, VideoSample } from '../../containers/index.ts'

/**
 * A position numbers the frames of an asset that repeats without end; its samples, in decode order,
 * and their ranks, in presentation order, are numbered on in the same way.
 */

export const frameKeyOf = (asset: VideoAsset, position: number): string =>
  `${asset.key}#${frameAt(asset, position)}`

export const frameAt = ({ video }: VideoAsset, position: number): number =>
  position % video.frames.length

export const repetitionOf = ({ video }: VideoAsset, position: number): number =>
  Math.floor(position / video.frames.length)

const samplesBefore = (asset: VideoAsset, position: number): number =>
  repetitionOf(asset, position) * asset.video.samples.length

export const sampleAtPosition = (asset: VideoAsset, position: number): number =>
  samplesBefore(asset, position) + sampleOfFrame(asset, frameAt(asset, position)).sampleNumber

export const keyframeAtPosition = (asset: VideoAsset, position: number): number =>
  samplesBefore(asset, position) +
  sampleOfFrame(asset, frameAt(asset, position)).keyframeSampleNumber

export const rankAtPosition = (asset: VideoAsset, position: number): number =>
  samplesBefore(asset, position) + asset.video.frames.first + frameAt(asset, position)

export const repetitionOfSample = ({ video }: VideoAsset, sample: number): number =>
  Math.floor(sample / video.samples.length)

export const sampleRecord = ({ video }: VideoAsset, sample: number): VideoSample =>
  readVideoSample(video.samples, sample % video.samples.length)

export const rankOfSample = (asset: VideoAsset, sample: number): number =>
  repetitionOfSample(asset, sample) * asset.video.samples.length + sampleRecord(asset, sample).rank

const readyRankOfSample = (asset: VideoAsset, sample: number): number =>
  repetitionOfSample(asset, sample) * asset.video.samples.length +
  sampleRecord(asset, sample).readyRank

/** The first position that a decoder started at this keyframe gives out. */
export const firstPositionFrom = (asset: VideoAsset, keyframe: number): number => {
  const { frames } = asset.video
  const repetition = repetitionOfSample(asset, keyframe)
  return repetition * frames.length + Math.max(0, sampleRecord(asset, keyframe).rank - frames.first)
}

/** Up to which sample a decoder must be fed before it gives this position out. */
export const samplesToOutput = (
  asset: VideoAsset,
  startKeyframe: number,
  position: number,
): number => {
  const rank = rankAtPosition(asset, position)
  let end = sampleAtPosition(asset, position) + 1
  while (readyRankOfSample(asset, end - 1) <= rank) end += 1
  const framesBefore = rank - rankOfSample(asset, startKeyframe)
  return Math.max(end, startKeyframe + asset.video.decoderHold + framesBefore + 1)
}
