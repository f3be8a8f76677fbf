/*
 * Derives MIME types from the extensions of paths, and media kinds from MIME types. The table of
 * media types is the base: the static table extends it with other files, and the list of
 * extensions for a kind is filtered from it. Both path lookups go through extensionOf but differ
 * for unknown endings: the media one gives undefined, the static one the generic type for bytes.
 */
import { extname } from 'node:path'

import type { DesktopMediaKind } from '@kavrix/desktop-bridge'

/** The files that count as media. The order is that of the filters in open-file dialogs. */
const MEDIA_MIME_TYPES: ReadonlyMap<string, string> = new Map([
  ['.mp4', 'video/mp4'],
  ['.mov', 'video/quicktime'],
  ['.mkv', 'video/x-matroska'],
  ['.webm', 'video/webm'],
  ['.avi', 'video/x-msvideo'],
  ['.m4v', 'video/x-m4v'],
  ['.qt', 'video/quicktime'],
  ['.wmv', 'video/x-ms-wmv'],
  ['.asf', 'video/x-ms-asf'],
  ['.flv', 'video/x-flv'],
  ['.mpg', 'video/mpeg'],
  ['.mpeg', 'video/mpeg'],
  ['.m2v', 'video/mpeg'],
  ['.ts', 'video/mp2t'],
  ['.m2ts', 'video/mp2t'],
  ['.mts', 'video/mp2t'],
  ['.3gp', 'video/3gpp'],
  ['.3g2', 'video/3gpp2'],
  ['.mxf', 'video/mxf'],
  ['.ogv', 'video/ogg'],
  ['.vob', 'video/x-ms-vob'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.webp', 'image/webp'],
  ['.gif', 'image/gif'],
  ['.mp3', 'audio/mpeg'],
  ['.wav', 'audio/wav'],
  ['.ogg', 'audio/ogg'],
  ['.m4a', 'audio/mp4'],
  ['.aac', 'audio/aac'],
])

const FALLBACK_MIME_TYPE = 'application/octet-stream'

const STATIC_MIME_TYPES: ReadonlyMap<string, string> = new Map([
  ...MEDIA_MIME_TYPES,
  ['.html', 'text/html; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.mjs', 'text/javascript; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.json', 'application/json; charset=utf-8'],
  ['.webmanifest', 'application/manifest+json; charset=utf-8'],
  ['.txt', 'text/plain; charset=utf-8'],
  ['.map', 'application/json; charset=utf-8'],
  ['.svg', 'image/svg+xml'],
  ['.ico', 'image/x-icon'],
  ['.avif', 'image/avif'],
  ['.woff', 'font/woff'],
  ['.woff2', 'font/woff2'],
  ['.ttf', 'font/ttf'],
  ['.otf', 'font/otf'],
  ['.wasm', 'application/wasm'],
  ['.onnx', FALLBACK_MIME_TYPE],
])

/**
 * Keys of the tables must be lower-case and include the dot to be found: Clip.MOV is looked up as
 * .mov and song.final.m4a as .m4a, while a file named just .mp4 matches nothing.
 */
const extensionOf = (path: string): string => extname(path).toLowerCase()

export const mediaMimeTypeOf = (path: string): string | undefined =>
  MEDIA_MIME_TYPES.get(extensionOf(path))

export const staticMimeTypeOf = (path: string): string =>
  STATIC_MIME_TYPES.get(extensionOf(path)) ?? FALLBACK_MIME_TYPE

export const mediaKindOf = (mimeType: string): DesktopMediaKind | undefined => {
  // Must come before the split, which would call a GIF an image.
  if (mimeType === 'image/gif') return 'gif'
  const family = mimeType.split('/', 1)[0]
  return family === 'video' || family === 'image' || family === 'audio' ? family : undefined
}

/**
 * Keeps the table's order and drops the dot, so image gives png, jpg, jpeg, webp.
 */
export const mediaExtensionsOf = (kind: DesktopMediaKind): string[] =>
  [...MEDIA_MIME_TYPES]
    .filter(([, mimeType]) => mediaKindOf(mimeType) === kind)
    .map(([extension]) => extension.slice(1))
