/*
 * Opens a picture for an asset and shares one decode among callers with the same kind and media
 * key. The map holds an Opening while the decode runs and a weak reference once it is done, so it
 * does not itself keep a finished picture in memory. Callers are counted while they wait; when the
 * last one aborts, the entry goes and the source of the blob is told to stop.
 */
import { settleWithSignal } from '../tasks/index.ts'
import { decodePictureFrames } from './decode-picture-frames.ts'
import { rememberPicture } from './decoded-picture.ts'
import type { DecodedPicture, PictureAsset, PictureKind } from './decoded-picture.ts'

type Opening = {
  picture: Promise<DecodedPicture>
  callers: number
  /** For when the last caller has given up. */
  withdrawal: AbortController
}

/** One decode serves every asset of a file for as long as one of them holds its frames. */
const openPictures = new Map<string, Opening | WeakRef<DecodedPicture>>()

let unsharedPictures = 0

const keyOf = (kind: PictureKind, mediaKey: string | undefined): string => {
  // The kind is part of the key, so one file opened both as image and as gif is decoded twice.
  if (mediaKey !== undefined) return JSON.stringify([kind, mediaKey])
  unsharedPictures += 1
  return `unshared:${unsharedPictures}`
}

type BlobSource = Blob | ((signal: AbortSignal) => Promise<Blob>)

const decode = async (
  blob: BlobSource,
  kind: PictureKind,
  signal: AbortSignal,
): Promise<DecodedPicture> => {
  const picture = await decodePictureFrames(blob instanceof Blob ? blob : await blob(signal), kind)
  // pictureOf finds the picture by this very frames array, and the entry keeps the picture alive
  // as long as the array, so assets must carry it uncopied.
  rememberPicture(picture)
  return picture
}

const startOpening = (
  key: string,
  blob: BlobSource,
  kind: PictureKind,
  isShared: boolean,
): Opening => {
  const withdrawal = new AbortController()
  const opening = { picture: decode(blob, kind, withdrawal.signal), callers: 0, withdrawal }
  openPictures.set(key, opening)
  // After a withdrawal the key may belong to a newer opening, which an older one that settles late
  // must not replace.
  const isCurrent = (): boolean => openPictures.get(key) === opening
  opening.picture.then(
    (picture) => {
      if (!isCurrent()) return
      if (isShared) openPictures.set(key, new WeakRef(picture))
      else openPictures.delete(key)
    },
    () => {
      // A failure is not kept, so the next call tries again.
      if (isCurrent()) openPictures.delete(key)
    },
  )
  return opening
}

const waitForOpening = async (
  key: string,
  opening: Opening,
  signal: AbortSignal | undefined,
): Promise<DecodedPicture> => {
  opening.callers += 1
  const settled = await settleWithSignal(opening.picture, signal)
  opening.callers -= 1
  if (settled.error) throw settled.error
  if (!settled.aborted) return settled.value
  // With two callers, the first abort leaves 1 and the decode goes on; the second leaves 0 and
  // withdraws it.
  if (opening.callers === 0 && openPictures.get(key) === opening) {
    openPictures.delete(key)
    opening.withdrawal.abort(signal?.reason)
  }
  throw signal?.reason
}

/**
 * Without a media key the picture is decoded for this asset alone. A caller that aborts only stops
 * waiting, as long as others wait for the same file.
 */
export const openPictureFrames = async (
  assetId: string,
  blob: BlobSource,
  kind: PictureKind,
  mediaKey?: string,
  signal?: AbortSignal,
): Promise<PictureAsset> => {
  const key = keyOf(kind, mediaKey)
  const known = openPictures.get(key)
  // A picture that was collected gives undefined here and is decoded anew.
  const open = known instanceof WeakRef ? known.deref() : known
  const picture =
    open && 'frames' in open
      ? open
      : await waitForOpening(
          key,
          open ?? startOpening(key, blob, kind, mediaKey !== undefined),
          signal,
        )
  const { durationTicks, width, height, frames } = picture
  return { kind, assetId, key, durationTicks, width, height, frames }
}
