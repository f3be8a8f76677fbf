/*
 * Checks the picture helpers with real image decoding and canvas drawing, which is why it needs a
 * browser.
 */
import { expect, test } from 'vitest'

import { brandThumbnailOf, filmLogoOf } from './brand-pictures.ts'

/**
 * Has a 3 to 1 view box but no width or height of its own.
 */
const DRAWING = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 10"><circle cx="5" cy="5" r="4" fill="red"/></svg>`

const sizeOf = async (picture: Blob) => {
  const { width, height } = await createImageBitmap(picture)
  return [width, height]
}

test('a drawn logo becomes a picture with a clear ground; other files stay as they are', async () => {
  const drawing = new File([DRAWING], 'Mark.SVG', { type: 'image/svg+xml' })
  const logo = await filmLogoOf(drawing)
  // The longer side becomes 1024, and the shorter one 1024 / 3 = 341.3, rounded to 341.
  expect([logo.name, logo.type, await sizeOf(logo)]).toEqual([
    'Mark.png',
    'image/png',
    [1_024, 341],
  ])
  // toBe compares identity: a PNG comes back as the very same file, and so does a drawing that
  // cannot be decoded.
  expect(await filmLogoOf(logo)).toBe(logo)
  const damaged = new File(['<svg'], 'logo.svg', { type: 'image/svg+xml' })
  expect(await filmLogoOf(damaged)).toBe(damaged)

  // The thumbnail's longer side is 160, which makes the other 341 × 160 / 1024 = 53.3, rounded to
  // 53.
  const thumbnail = await fetch((await brandThumbnailOf(logo))!)
  expect(await sizeOf(await thumbnail.blob())).toEqual([160, 53])
})
