/** Source pixels cut from the left, top, right and bottom. */
export type CropPixels = [left: number, top: number, right: number, bottom: number]

const MAX_CROPPED_FRACTION = 0.999_999

/** Shrinks the crop fractions of two opposite sides so that something stays visible. */
export function fitCropFractions(a: number, b: number): [number, number] {
  if (a + b <= MAX_CROPPED_FRACTION) return [a, b]
  const factor = MAX_CROPPED_FRACTION / (a + b)
  return [a * factor, b * factor]
}

export function clampCropToMedia(
  crop: Readonly<CropPixels>,
  width: number,
  height: number,
): CropPixels {
  const [left, right] = clampOpposite(crop[0], crop[2], width)
  const [top, bottom] = clampOpposite(crop[1], crop[3], height)
  return [left, top, right, bottom]
}

/** Sides that overlap meet in the middle of their overlap. */
function clampOpposite(first: number, second: number, size: number): [number, number] {
  const near = Math.min(Math.max(first, 0), size)
  const far = Math.min(Math.max(second, 0), size)
  const overlap = near + far - size
  if (overlap <= 0) return [near, far]
  const middle = near - overlap / 2
  return [middle, size - middle]
}
