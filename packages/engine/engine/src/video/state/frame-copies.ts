import type { FrameCopy, FrameSource, FrameTexture } from '../../compositor/index.ts'
import type { VideoAsset } from '../../containers/index.ts'

export type { FrameCopy, FrameSource, FrameTexture }

/** Gives one texture for each copy, in their order, and leaves the source open. */
export type CopyFrame = (source: FrameSource, copies: readonly FrameCopy[]) => FrameTexture[]

export const frameCopyKey = ({ width, height, region }: FrameCopy): string =>
  JSON.stringify([width, height, region ?? null])

export const copyBytes = ({ width, height }: { width: number; height: number }): number =>
  width * height * 4

export const fullSizeKeyOf = ({ video: { width, height } }: VideoAsset): string =>
  frameCopyKey({ width, height })
