/*
 * Converts between zoom, pixels, slider positions and wheel movement. `zoomBounds` derives the
 * allowed range from the length of the content and the width of the view, and the default zoom and
 * both slider functions work from its result.
 */
import { clamp } from './clamp.ts'

/** Multiples of 100 pixels a second. */
export type TimelineZoom = number

export type ZoomBounds = { min: TimelineZoom; fit: TimelineZoom; max: TimelineZoom }

const timelineZoomConfig = { basePixelsPerSecond: 100, zoomRange: { min: 0.1, max: 80 } }
export const zoomSliderStep = 5

const DEFAULT_SHARE_OF_VIEW = 2 / 3
const WIDEST_VIEW_SECONDS = 90
const ZOOM_SPREAD = 15
/** Layout loses its precision in wider elements. */
const WIDEST_TIMELINE_PX = 24_000_000
const WHEEL_PIXELS_PER_UNIT = [1, 16, 400]

export function pixelsPerSecondAt(zoom: TimelineZoom): number {
  return timelineZoomConfig.basePixelsPerSecond * zoom
}

export function timelineWidthPx(seconds: number, zoom: TimelineZoom): number {
  return seconds * pixelsPerSecondAt(zoom)
}

export function zoomBounds(seconds: number, viewWidth: number): ZoomBounds {
  const { basePixelsPerSecond, zoomRange } = timelineZoomConfig
  // With no content or no measured width there is nothing to divide by, so the fixed range
  // applies.
  if (seconds <= 0 || viewWidth <= 0) return { ...zoomRange, fit: zoomRange.min }
  // The widest view lets content fill two thirds of it, but spans 90 s at most: 30 s of content
  // gives 45, and 600 s gives 90.
  const widestSeconds = Math.min(WIDEST_VIEW_SECONDS, seconds / DEFAULT_SHARE_OF_VIEW)
  const min = viewWidth / (widestSeconds * basePixelsPerSecond)
  const limit = WIDEST_TIMELINE_PX / seconds / basePixelsPerSecond
  // For very long content the width limit can fall below `min`; the range then shrinks to one
  // value.
  const max = Math.max(min, Math.min(ZOOM_SPREAD * min, limit))
  return { min, max, fit: clamp(viewWidth / (seconds * basePixelsPerSecond), min, max) }
}

export function defaultZoomOf({ min, fit }: ZoomBounds): TimelineZoom {
  return Math.max(min, fit * DEFAULT_SHARE_OF_VIEW)
}

export function zoomFromSlider(position: number, { min, max }: ZoomBounds): TimelineZoom {
  // Equal slider movements multiply the zoom by equal factors.
  return max <= min ? min : min * (max / min) ** clamp(position, 0, 1)
}

export function sliderFromZoom(zoom: TimelineZoom, { min, max }: ZoomBounds): number {
  // Without a range the logarithm below the line would be 0.
  return max <= min ? 0 : Math.log(clamp(zoom, min, max) / min) / Math.log(max / min)
}

export function wheelZoomFactor({
  deltaY,
  deltaMode,
}: Pick<WheelEvent, 'deltaY' | 'deltaMode'>): number {
  const distance = deltaY * (WHEEL_PIXELS_PER_UNIT[deltaMode] ?? 1)
  // Each 100 px changes the zoom by a factor of 1.4, and one event counts for three such steps at
  // most.
  return 1.4 ** -clamp(distance / 100, -3, 3)
}
