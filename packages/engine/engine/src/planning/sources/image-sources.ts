/*
 * Turns decoded images and colour tables into picture sources, each with a key for its content and
 * a function that makes the pixels on request. For images, readImage supplies the frame and
 * imagePictureSources makes one source for each copy size. Tables have one fixed size and are not
 * premultiplied. Decoding problems are returned as issues instead of thrown.
 */
import { type PictureImage, readPictureFrame } from '../../pictures/index.ts'
import type { ColourTableDemand, ImageDemand, TableDemand } from '../plans/index.ts'
import { colourAdjustmentTable, TABLE_SIDE } from './colour-adjustment-table.ts'
import { type CopySize, regionWindow } from './copy-sizes.ts'
import type { SourceStore } from './source-store.ts'
import { decodeIssue, type PictureSource, type SourceIssue } from './visual-source.ts'

/**
 * The first source is the clip's own, so the list must not be empty; the rest belong to its layout
 * cells.
 */
export const withCells = ([own, ...cells]: PictureSource[]): PictureSource =>
  cells.length > 0 ? { ...own!, cells } : own!

function copiedPixels(image: PictureImage, size: CopySize): TexImageSource {
  const { width, height, full, region } = size
  // An uncut image that already has the right size is handed over without a canvas.
  if (!region && image.width === width && image.height === height) return image
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  // Draws the whole image at full size, shifted so that the region starts at the canvas's origin:
  // for region x = 128 and width 256, the canvas keeps columns 128 to 383 and cuts off the rest.
  context.drawImage(image, -(region?.x ?? 0), -(region?.y ?? 0), full.width, full.height)
  return canvas
}

function copyPicture(demand: ImageDemand, image: PictureImage, size: CopySize): PictureSource {
  const { asset, sourceFrameNumber } = demand
  const { width, height, step, full, region } = size
  return {
    kind: 'picture',
    window: regionWindow(full, region),
    // With the step: one region of pixels shows another part of the image at every scale.
    key: JSON.stringify(['image', asset.key, sourceFrameNumber, width, height, region, step]),
    width,
    height,
    step,
    premultiply: true,
    // Deferred, so the key can be compared without drawing anything.
    pixels: () => copiedPixels(image, size),
  }
}

export const imagePictureSources = (
  demand: ImageDemand,
  image: PictureImage,
  sizes: readonly CopySize[],
): PictureSource => withCells(sizes.map((size) => copyPicture(demand, image, size)))

/**
 * The "straight" prefix keeps a table's key apart from that of the same asset used as an ordinary
 * image.
 */
const tablePicture = (content: unknown[], pixels: () => TexImageSource): PictureSource => ({
  kind: 'picture',
  key: JSON.stringify(['straight', JSON.stringify(content)]),
  width: TABLE_SIDE,
  height: TABLE_SIDE,
  step: 1,
  premultiply: false,
  pixels,
})

export const lookupTablePicture = ({ asset }: TableDemand, image: PictureImage): PictureSource =>
  tablePicture(['image', asset.key, 0, asset.width, asset.height], () => image)

export function colourTablePicture({ adjustments }: ColourTableDemand): PictureSource {
  const { exposure, temperature, tint, contrast, saturation, blackPoint, whitePoint } = adjustments
  // Listing the values in a fixed order gives equal adjustments the same key, whatever order the
  // object's properties have.
  return tablePicture(
    ['color-table', exposure, temperature, tint, contrast, saturation, blackPoint, whitePoint],
    () => new ImageData(colourAdjustmentTable(adjustments), TABLE_SIDE),
  )
}

/**
 * A table is read from frame 0, the number that lookupTablePicture also puts into its key.
 */
export const frameNumberOf = (demand: ImageDemand | TableDemand): number =>
  demand.kind === 'image' ? demand.sourceFrameNumber : 0

export function imageIssueOf(demand: ImageDemand | TableDemand, cause: Error): SourceIssue {
  const frame = demand.kind === 'image' ? `frame ${demand.sourceFrameNumber} of ` : ''
  return decodeIssue(`Could not decode ${frame}${demand.key}: ${cause.message}`, cause)
}

/** Also has a frame of a GIF decoded, and keeps it for as long as the pass lasts. */
export function readImage(
  { images }: SourceStore,
  demand: ImageDemand | TableDemand,
): { image?: PictureImage; error?: SourceIssue } {
  const { key, asset } = demand
  // Checked before decoding: colours are found by position in the tile layout, so another size
  // would put them in the wrong place.
  if (demand.kind === 'table' && (asset.width !== TABLE_SIDE || asset.height !== TABLE_SIDE)) {
    const sizes = `${TABLE_SIDE} × ${TABLE_SIDE}, not ${asset.width} × ${asset.height}`
    return { error: decodeIssue(`Lookup table ${key} must be ${sizes}`) }
  }
  const { image, error } = readPictureFrame(images, asset, frameNumberOf(demand))
  return { image, error: error && imageIssueOf(demand, error) }
}
