import type { Composition } from '@kavrix/editor-document'

import type { OpenedMedia } from '../../opening/index.ts'
import type { PictureAsset } from '../../pictures/index.ts'

/** By asset id. */
export type MediaMap = ReadonlyMap<string, OpenedMedia>

/** All that the engine draws from; replaced as a whole on every change. */
export type CompositionSnapshot = {
  project: Composition
  media: MediaMap
  /** Why an asset could not be opened, by its id. */
  missingMedia?: ReadonlyMap<string, string>
}

export const mediaKindOf = (media: OpenedMedia): string => ('kind' in media ? media.kind : 'video')

export const isPicture = (media: OpenedMedia): media is PictureAsset => 'frames' in media

export const isStillImage = (media: OpenedMedia): media is PictureAsset & { kind: 'image' } =>
  isPicture(media) && media.kind === 'image'

export function requireAsset(media: MediaMap, assetId: string): OpenedMedia {
  const asset = media.get(assetId)
  if (!asset) throw new Error(`Missing asset ${assetId}`)
  return asset
}
