/*
 * Checks the lookups from path to MIME type, kind and extensions, with mixed case, several dots
 * and unknown endings.
 */
import { expect, test } from 'vitest'

import { mediaExtensionsOf, mediaKindOf, mediaMimeTypeOf, staticMimeTypeOf } from './mime-types.ts'

// A name such as .mp4 has no extension, as its only dot comes first, so it is no media.
test.each([
  ['/videos/Clip.MOV', 'video/quicktime', 'video'],
  ['/pictures/loop.gif', 'image/gif', 'gif'],
  ['/music/song.final.m4a', 'audio/mp4', 'audio'],
  ['/videos/.mp4', undefined, undefined],
  ['/notes.txt', undefined, undefined],
])('%s counts as media of type %s and kind %s', (path, mimeType, kind) => {
  expect(mediaMimeTypeOf(path)).toBe(mimeType)
  expect(mimeType && mediaKindOf(mimeType)).toBe(kind)
})

test('lists the extensions of a kind for file dialogs', () => {
  // A GIF is a kind of its own and so is missing among the images.
  expect(mediaExtensionsOf('image')).toEqual(['png', 'jpg', 'jpeg', 'webp'])
  expect(mediaExtensionsOf('gif')).toEqual(['gif'])
})

test('serves files of unknown types as bytes', () => {
  expect(staticMimeTypeOf('/fonts/text.woff2')).toBe('font/woff2')
  expect(staticMimeTypeOf('/models/face.weights')).toBe('application/octet-stream')
})
