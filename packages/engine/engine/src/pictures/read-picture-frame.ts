/*
 * Hands out picture frames in two ways: at once for drawing, or as a promise. Still images come
 * straight from the asset, while a GIF frame without an image is queued for decoding. Only the
 * immediate read records the frame in the open pass, which is what keeps it from being dropped; an
 * awaited frame gets no such hold.
 */
import { isGif, noteDemand, pictureOf } from './decoded-picture.ts'
import type { DecodedGif, PictureAsset, PictureImage } from './decoded-picture.ts'
import { queueGifFrame } from './gif-frames.ts'
import type { PicturePasses } from './pass-state.ts'

export type PictureAnswer = { image?: PictureImage; error?: Error }

const noteDrawn = ({ drawing }: PicturePasses, picture: DecodedGif, frame: number): void => {
  if (!drawing) return
  const frames = drawing.get(picture) ?? new Set()
  drawing.set(picture, frames)
  frames.add(frame)
}

/** The frame to draw now; nothing while it is still being decoded. */
export const readPictureFrame = (
  passes: PicturePasses,
  asset: PictureAsset,
  frame: number,
): PictureAnswer => {
  const picture = pictureOf(asset)
  const image = asset.frames[frame]?.image
  if (!isGif(picture)) {
    return image ? { image } : { error: new Error(`Frame ${frame} of the image is closed`) }
  }
  // A failed or closed decoder is answered before anything is noted or queued, and as a value, so
  // the caller need not catch.
  if (picture.gif.error) return { error: picture.gif.error }
  if (picture.gif.closed) return { error: new Error("The GIF's decoder is closed") }
  noteDrawn(passes, picture, frame)
  noteDemand(picture, frame)
  if (!image) queueGifFrame(picture, frame, true)
  return { image }
}

export const awaitGifFrame = (picture: DecodedGif, frame: number): Promise<ImageBitmap> => {
  const { gif, frames } = picture
  const image = frames[frame]?.image
  if (image) return Promise.resolve(image)
  if (gif.error) return Promise.reject(gif.error)
  noteDemand(picture, frame)
  return new Promise((resolve, reject) => {
    // Callers waiting for one frame share a set, and each joins it before the frame is queued, so
    // the decode finds its waiters.
    const tasks = gif.waiters.get(frame) ?? new Set()
    gif.waiters.set(frame, tasks)
    tasks.add({ resolve, reject })
    queueGifFrame(picture, frame)
  })
}

export const awaitPictureFrame = async (
  asset: PictureAsset,
  frame: number,
): Promise<PictureImage> => {
  const picture = pictureOf(asset)
  if (isGif(picture)) return awaitGifFrame(picture, frame)
  const image = asset.frames[frame]?.image
  if (image) return image
  throw new Error(`Image ${asset.assetId} has no frame ${frame}`)
}
