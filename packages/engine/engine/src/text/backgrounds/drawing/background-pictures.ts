/*
 * Finds pictures by key and turns them into textures, at most one for each picture and fit. Both
 * maps refer to the pictures weakly, so being registered does not keep a picture alive.
 */
import { ALPHA_MODES, BaseTexture, Texture, WRAP_MODES } from '../../../scene-graph/index.ts'
import type { TextureFit } from '../background-layer.ts'

export type BackgroundPicture = ImageBitmap | HTMLImageElement | HTMLCanvasElement | OffscreenCanvas

const pictures = new Map<string, WeakRef<BackgroundPicture>>()
const textures = new WeakMap<BackgroundPicture, Partial<Record<TextureFit, Texture>>>()
const forgetting = new FinalizationRegistry<string>((key) => {
  // By now the key may belong to a newer picture, whose entry has to stay.
  if (!pictures.get(key)?.deref()) pictures.delete(key)
})

/** Lets layers name a picture by a key. The picture stays its owner's to keep and to close. */
export function registerBackgroundPicture(key: string, picture: BackgroundPicture): void {
  // Registering the same picture again would only add another finalizer for it.
  if (pictures.get(key)?.deref() === picture) return
  pictures.set(key, new WeakRef(picture))
  forgetting.register(picture, key)
}

export function registeredPictureOf(key: string): BackgroundPicture {
  const picture = pictures.get(key)?.deref()
  // A closed bitmap has no width.
  if (!picture?.width) {
    throw new Error(`Text background texture ${key} was not provided with its picture`)
  }
  return picture
}

export function pictureTextureOf(picture: BackgroundPicture, fit: TextureFit): Texture {
  const byFit = textures.get(picture) ?? {}
  textures.set(picture, byFit)
  // Wrapping is a setting of the base texture, so tiling and stretching one picture take two.
  byFit[fit] ??= new Texture(
    new BaseTexture(picture, {
      alphaMode: ALPHA_MODES.PREMULTIPLY_ON_UPLOAD,
      wrapMode: fit === 'tile' ? WRAP_MODES.REPEAT : WRAP_MODES.CLAMP,
    }),
  )
  return byFit[fit]
}
