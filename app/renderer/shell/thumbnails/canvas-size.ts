export type CanvasSize = { width: number; height: number }

type SizedMedia = { mediaType?: string | null; width?: number | null; height?: number | null }

const TARGET_RATIOS = [16 / 9, 9 / 16]
const TOLERANCE = 0.03

/** The canvas of a new project: the current one, else that of its first video. */
export function canvasSizeForMedia(
  media: readonly SizedMedia[],
  current: CanvasSize | null | undefined,
): CanvasSize | undefined {
  const video = media.find(
    ({ mediaType, width, height }) => mediaType === 'video' && width && height,
  )
  if (!video?.width || !video.height) return undefined
  return current ?? snappedSizeOf({ width: video.width, height: video.height })
}

export function isSameOrientation(
  width1: number,
  height1: number,
  width2: number,
  height2: number,
): boolean {
  return height1 > width1 === height2 > width2
}

/** Sizes a hair off the usual shapes come from cameras and screen recorders, not from intent. */
function snappedSizeOf({ width, height }: CanvasSize): CanvasSize {
  const ratio = width / height
  const target = TARGET_RATIOS.find((target) => Math.abs(ratio - target) / target <= TOLERANCE)
  if (!target) return { width, height }
  const unit = Math.round(Math.max(width, height) / 16)
  const [long, short] = [16 * unit, 9 * unit]
  return target > 1 ? { width: long, height: short } : { width: short, height: long }
}
