import {
  fitAspectInside,
  type PixelRect,
  pixelRect,
  type RelativeRect,
  type Size,
  toRelativeRect,
  wholeOf,
} from './rects.ts'

export type RecorderLayout =
  | 'full'
  | 'split_h'
  | 'split_wide'
  | 'split_short'
  | 'pip_br'
  | 'pip_side'
  | 'pip_portrait'
  | 'solo_full'
  | 'solo_sm'
  | 'solo_lg'

export type Orientation = 'landscape' | 'portrait'

export type SourceName = 'screen' | 'webcam'

export type Placements = Record<SourceName, RelativeRect>

type LayoutRects = [screen: PixelRect, camera: PixelRect]

const MAX_OUTPUT_WIDTH = 1920
const PIP_SIZE_FRACTION = 0.22
const PIP_MARGIN_PX = 20
/** The side-by-side layouts are measured on a picture this many units wide. */
const REFERENCE_WIDTH = 83.2

export function canvasSizeFor(sourceWidth: number, orientation: Orientation): Size {
  const aspect = orientation === 'portrait' ? 9 / 16 : 16 / 9
  const width = Math.min(sourceWidth, Math.round(MAX_OUTPUT_WIDTH * Math.min(1, aspect)))
  return { width, height: Math.round(width / aspect) }
}

function screenCameraLayout(layout: RecorderLayout, { width, height }: Size): LayoutRects {
  const units = (count: number) => (width * count) / REFERENCE_WIDTH
  const column = (x: number, columnWidth: number, columnHeight = height) =>
    pixelRect(x, Math.round((height - columnHeight) / 2), columnWidth, columnHeight)
  const splitAt = (x: number): LayoutRects => [column(0, x), column(x, width - x)]
  const half = Math.floor(width / 2)

  switch (layout) {
    case 'split_h': {
      if (height <= width) return splitAt(half)
      const upper = Math.floor(height / 2)
      return [pixelRect(0, 0, width, upper), pixelRect(0, upper, width, height - upper)]
    }
    case 'split_wide':
      return splitAt(Math.floor(units(54.6)))
    case 'split_short': {
      const short = Math.min(height, Math.round((half * 23.4) / 37.7))
      return [column(0, half, short), column(half, half, short)]
    }
    case 'pip_side': {
      const [side, overlap] = [Math.round(units(20.8)), Math.round(units(7.8))]
      const tall = Math.min(height, Math.round((side * 35.1) / 20.8))
      return [
        column(0, width - side + overlap),
        column(width - side - overlap, side + overlap, tall),
      ]
    }
    case 'pip_portrait': {
      const [screen, side] = splitAt(width - Math.round(units(29.9)))
      return [screen, fitAspectInside(side, { width: 16, height: 9 })]
    }
    default: {
      const side = Math.round(PIP_SIZE_FRACTION * width)
      const inset = side + PIP_MARGIN_PX
      return [wholeOf({ width, height }), pixelRect(width - inset, height - inset, side, side)]
    }
  }
}

/** The camera fills its box; the screen is never cut, so its box takes the screen's shape. */
export function assignLayoutRects(
  layout: RecorderLayout,
  swapped: boolean,
  canvas: Size,
  screen: Size,
): Placements {
  const [main, side] = screenCameraLayout(layout, canvas)
  return {
    webcam: toRelativeRect(swapped ? main : side, canvas),
    screen: toRelativeRect(fitAspectInside(swapped ? side : main, screen), canvas),
  }
}
