import { getDeviceBudgets, registerCacheUsage } from '../device/index.ts'
import type { DecodedPicture, PictureFrame } from './decoded-picture.ts'

/** Below it a picture costs little, and a table of colours must keep its exact values. */
const SMALL_BYTES = 4 * 1_048_576

const budget = (): number => getDeviceBudgets().cpu.images

let bytes = 0
let entries = 0
registerCacheUsage('images', 'cpu', () => ({ bytes, entries, budget: budget() }))

const releases = new FinalizationRegistry<number>((size) => {
  bytes -= size
  entries -= 1
})
const addresses = new FinalizationRegistry<string>((url) => URL.revokeObjectURL(url))

const loadImage = async (blob: Blob): Promise<HTMLImageElement> => {
  const image = new Image()
  const url = URL.createObjectURL(blob)
  addresses.register(image, url)
  image.src = url
  await new Promise((resolve, reject) => {
    image.addEventListener('load', resolve)
    image.addEventListener('error', () => reject(new Error('The image cannot be read')))
  })
  return image
}

/**
 * Sixty photos, decoded, are more than a page may hold. Those beyond the budget are left to the
 * browser, which decodes them when they are drawn and forgets them as it needs the memory.
 */
export const decodeImage = async (blob: Blob): Promise<DecodedPicture> => {
  const image = await loadImage(blob)
  const { naturalWidth: width, naturalHeight: height } = image
  const size = width * height * 4
  const frame: PictureFrame = { image, endTicks: 0 }
  if (size <= SMALL_BYTES || bytes + size <= budget()) {
    // Before the decode, as many photos are opened at once.
    bytes += size
    entries += 1
    releases.register(frame, size)
    frame.image = await createImageBitmap(blob, { premultiplyAlpha: 'premultiply' })
  }
  return { durationTicks: 0, width, height, frames: [frame] }
}
