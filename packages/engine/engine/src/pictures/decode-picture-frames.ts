/*
 * Turns the bytes of a picture into its size, length and frames. Still images go straight to
 * decodeImage, while a GIF gets an ImageDecoder that stays open, end times read from its blocks
 * and an empty slot per frame. Only the first frame is waited for before a GIF is handed out.
 */
import { decodeImage } from './decode-image.ts'
import { openGifs } from './decoded-picture.ts'
import type { DecodedGif, DecodedPicture, PictureKind } from './decoded-picture.ts'
import { gifFrameEnds } from './gif-frame-ends.ts'
import { awaitGifFrame } from './read-picture-frame.ts'

const closeGif = (picture: DecodedGif): void => {
  // A decode still under way sees this and closes its bitmap instead of storing it.
  picture.gif.closed = true
  openGifs.delete(picture)
  for (const frame of picture.frames) {
    frame.image?.close()
    frame.image = undefined
  }
}

const openGif = async (decoder: ImageDecoder, bytes: Uint8Array): Promise<DecodedPicture> => {
  await decoder.tracks.ready
  const ends = gifFrameEnds(bytes, decoder.tracks.selectedTrack?.frameCount ?? 0)
  const picture: DecodedGif = {
    durationTicks: ends.at(-1) ?? 0,
    width: 0,
    height: 0,
    frames: ends.map((endTicks) => ({ endTicks })),
    gif: {
      decoder,
      lastDemand: ends.map(() => 0),
      queue: new Set(),
      waiters: new Map(),
      decoding: false,
      closed: false,
    },
  }
  openGifs.add(picture)
  try {
    // Width and height stay 0 until a decoded frame brings them.
    await awaitGifFrame(picture, 0)
    return picture
  } catch (error) {
    closeGif(picture)
    throw error
  }
}

const decodeGif = async (blob: Blob): Promise<DecodedPicture> => {
  const bytes = new Uint8Array(await blob.arrayBuffer())
  const decoder = new ImageDecoder({ data: bytes, type: 'image/gif' })
  try {
    return await openGif(decoder, bytes)
  } catch (error) {
    // Also reached by failures before the picture exists, such as a block that gifFrameEnds
    // rejects.
    decoder.close()
    throw error
  }
}

export const decodePictureFrames = (blob: Blob, kind: PictureKind): Promise<DecodedPicture> =>
  kind === 'gif' ? decodeGif(blob) : decodeImage(blob)
