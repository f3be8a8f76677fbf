export type Size = { width: number; height: number }

/** In fractions of the canvas, so that it outlasts a change of size. */
export type RelativeRect = { relX: number; relY: number; relW: number; relH: number }

export type PixelRect = { xPx: number; yPx: number; wPx: number; hPx: number }

export const MIN_OVERLAY_FRACTION = 0.06

export const clamp = (value: number, least: number, most: number) =>
  Math.max(least, Math.min(most, value))

export const pixelRect = (xPx: number, yPx: number, wPx: number, hPx: number): PixelRect => ({
  xPx,
  yPx,
  wPx,
  hPx,
})

export const wholeOf = ({ width, height }: Size, margin = 0): PixelRect =>
  pixelRect(margin, margin, width - 2 * margin, height - 2 * margin)

export function toPixelRect(rect: RelativeRect, { width, height }: Size): PixelRect {
  const wPx = clamp(rect.relW, MIN_OVERLAY_FRACTION, 1) * width
  const hPx = clamp(rect.relH, MIN_OVERLAY_FRACTION, 1) * height
  const xPx = clamp(rect.relX * width, 0, width - wPx)
  return pixelRect(xPx, clamp(rect.relY * height, 0, height - hPx), wPx, hPx)
}

export function toRelativeRect(rect: PixelRect, { width, height }: Size): RelativeRect {
  return {
    relX: rect.xPx / width,
    relY: rect.yPx / height,
    relW: rect.wPx / width,
    relH: rect.hPx / height,
  }
}

/** The largest centred box of the source's shape; the box itself while that is unknown. */
export function fitAspectInside(box: PixelRect, source: Size): PixelRect {
  if (source.width < 1 || source.height < 1) return box
  const aspect = source.width / source.height
  const isWider = aspect > box.wPx / box.hPx
  const wPx = Math.max(1, isWider ? box.wPx : Math.round(box.hPx * aspect))
  const hPx = Math.max(1, isWider ? Math.round(box.wPx / aspect) : box.hPx)
  const xPx = box.xPx + Math.round((box.wPx - wPx) / 2)
  return pixelRect(xPx, box.yPx + Math.round((box.hPx - hPx) / 2), wPx, hPx)
}
