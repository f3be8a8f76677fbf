import type { Tick } from '@kavrix/editor-document'

import { getDeviceBudgets, registerCacheUsage } from '../device/index.ts'

export type PictureKind = 'image' | 'gif'

/** An element is decoded by the browser whenever it is drawn. */
export type PictureImage = ImageBitmap | HTMLImageElement

export type PictureFrame = {
  /** Absent while a frame of a GIF is not decoded. */
  image?: PictureImage
  endTicks: Tick
}

export type GifFrame = PictureFrame & { image?: ImageBitmap }

export type FrameTask = { resolve: (image: ImageBitmap) => void; reject: (error: Error) => void }

export type GifDecoding = {
  readonly decoder: ImageDecoder
  /** Per frame; the higher, the later it was asked for. */
  readonly lastDemand: number[]
  /** Frames to decode, the next one first. */
  queue: Set<number>
  readonly waiters: Map<number, Set<FrameTask>>
  decoding: boolean
  closed: boolean
  error?: Error
}

export type DecodedPicture = {
  durationTicks: Tick
  width: number
  height: number
  readonly frames: PictureFrame[]
  readonly gif?: GifDecoding
}

export type DecodedGif = Omit<DecodedPicture, 'frames'> & {
  readonly frames: GifFrame[]
  readonly gif: GifDecoding
}

/** An opened picture; its frames are shared by all assets of one file. */
export type PictureAsset = {
  kind: PictureKind
  assetId: string
  key: string
  durationTicks: Tick
  width: number
  height: number
  frames: readonly PictureFrame[]
}

export const isGif = (picture: DecodedPicture | undefined): picture is DecodedGif =>
  picture?.gif !== undefined

export const isUsable = ({ gif }: DecodedGif): boolean => !gif.closed && !gif.error

export const gifFrameBytes = ({ width, height }: DecodedPicture): number => width * height * 4

/** Every GIF from the decoding of its first frame on. */
export const openGifs = new Set<DecodedGif>()

const picturesByFrames = new WeakMap<readonly PictureFrame[], DecodedPicture>()

export const rememberPicture = (picture: DecodedPicture): void => {
  picturesByFrames.set(picture.frames, picture)
}

export const pictureOf = ({ frames }: PictureAsset): DecodedPicture | undefined =>
  picturesByFrames.get(frames)

let lastDemand = 0

export const noteDemand = ({ gif }: DecodedGif, frame: number): void => {
  lastDemand += 1
  gif.lastDemand[frame] = lastDemand
}

export const gifUsage = (): { bytes: number; entries: number } => {
  let bytes = 0
  let entries = 0
  for (const picture of openGifs) {
    const held = picture.frames.filter(({ image }) => image).length
    entries += held
    bytes += held * gifFrameBytes(picture)
  }
  return { bytes, entries }
}

export const gifBudget = (): number => getDeviceBudgets().cpu.gifFrames

registerCacheUsage('gifFrames', 'cpu', () => ({ ...gifUsage(), budget: gifBudget() }))
