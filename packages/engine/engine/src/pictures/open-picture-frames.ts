import { decodePictureFrames } from './decode-picture-frames.ts'
import { rememberPicture } from './decoded-picture.ts'
import type { DecodedPicture, PictureAsset, PictureKind } from './decoded-picture.ts'

/** One decode serves every asset of a file for as long as one of them holds its frames. */
const openPictures = new Map<string, Promise<DecodedPicture> | WeakRef<DecodedPicture>>()

let unsharedPictures = 0

const keyOf = (kind: PictureKind, mediaKey: string | undefined): string => {
  if (mediaKey !== undefined) return JSON.stringify([kind, mediaKey])
  unsharedPictures += 1
  return `unshared:${unsharedPictures}`
}

const findOpen = (key: string): Promise<DecodedPicture> | DecodedPicture | undefined => {
  const open = openPictures.get(key)
  return open instanceof WeakRef ? open.deref() : open
}

type BlobSource = Blob | (() => Promise<Blob>)

const decode = async (key: string, blob: BlobSource, kind: PictureKind, isShared: boolean) => {
  const picture = await decodePictureFrames(blob instanceof Blob ? blob : await blob(), kind)
  rememberPicture(picture)
  if (isShared) openPictures.set(key, new WeakRef(picture))
  else openPictures.delete(key)
  return picture
}

const startDecoding = (...args: Parameters<typeof decode>): Promise<DecodedPicture> => {
  const [key] = args
  const decoding = decode(...args)
  openPictures.set(key, decoding)
  decoding.catch(() => {
    if (openPictures.get(key) === decoding) openPictures.delete(key)
  })
  return decoding
}

/** Without a media key the picture is decoded for this asset alone. */
export const openPictureFrames = async (
  assetId: string,
  blob: BlobSource,
  kind: PictureKind,
  mediaKey?: string,
): Promise<PictureAsset> => {
  const key = keyOf(kind, mediaKey)
  const isShared = mediaKey !== undefined
  const picture = await (findOpen(key) ?? startDecoding(key, blob, kind, isShared))
  const { durationTicks, width, height, frames } = picture
  return { kind, assetId, key, durationTicks, width, height, frames }
}
