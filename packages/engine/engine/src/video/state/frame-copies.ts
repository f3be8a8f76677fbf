import type { VideoAsset } from '../../containers/index.ts'

export type FrameRegion = { x: number; y: number; width: number; height: number }

/** A size at which a frame is wanted; with a region, of that part of the picture alone. */
export type FrameCopy = { width: number; height: number; region?: FrameRegion }

export type FrameTexture = {
  width: number
  height: number
  handle: WebGLTexture
  close(): void
}

export type FrameSource = { copy: FrameTexture } | { colour: VideoFrame; alpha?: VideoFrame }

/** Gives one texture for each copy, in their order, and leaves the source open. */
export type CopyFrame = (source: FrameSource, copies: readonly FrameCopy[]) => FrameTexture[]

export const frameCopyKey = ({ width, height, region }: FrameCopy): string =>
  JSON.stringify([width, height, region ?? null])

export const copyBytes = ({ width, height }: { width: number; height: number }): number =>
  width * height * 4

export const fullSizeKeyOf = ({ video: { width, height } }: VideoAsset): string =>
  frameCopyKey({ width, height })
