const SHORTEST_TRIM = 0.5
const OPENING_MARGIN = 1.6
const EDGE_ZONE = 0.15
const EDGE_PAN_PER_FRAME = 0.02

/** All times are seconds of the media. */
export type TrimRange = { trimStart: number; trimEnd: number }

/** The stretch of the media that the bar shows. */
export type TrimZoom = { zoomWindowDuration: number; zoomOffset: number }

export type TrimLimits = {
  initial: TrimRange
  mediaDuration: number
  maxTrimDuration: number
  minZoomWindow: number
}

export const clamp = (value: number, min: number, max: number) =>
  Math.max(min, Math.min(value, max))

export function trimLimitsOf(
  clip: { trimStart?: number; duration: number; mediaDuration?: number },
  maxTrimDuration = Infinity,
  mediaDurationOverride?: number,
): TrimLimits {
  const { trimStart = 0 } = clip
  const trimEnd = trimStart + Math.min(clip.duration, maxTrimDuration)
  const mediaDuration = Math.max(trimEnd, mediaDurationOverride ?? clip.mediaDuration ?? 0)
  const minZoomWindow = clamp(mediaDuration / 2, SHORTEST_TRIM, 10)
  return { initial: { trimStart, trimEnd }, mediaDuration, maxTrimDuration, minZoomWindow }
}

export const timeAt = (zoom: TrimZoom, fraction: number) =>
  zoom.zoomOffset + fraction * zoom.zoomWindowDuration

export const fractionOf = (zoom: TrimZoom, time: number) =>
  (time - zoom.zoomOffset) / zoom.zoomWindowDuration

/** The zoom nearest to the asked window that shows `time` at that fraction of the bar. */
export function zoomOf(limits: TrimLimits, window: number, time: number, fraction = 0.5): TrimZoom {
  const zoomWindowDuration = Math.min(limits.mediaDuration, Math.max(limits.minZoomWindow, window))
  const latest = limits.mediaDuration - zoomWindowDuration
  return { zoomWindowDuration, zoomOffset: clamp(time - fraction * zoomWindowDuration, 0, latest) }
}

export const scrolledTo = (limits: TrimLimits, zoom: TrimZoom, offset: number) =>
  zoomOf(limits, zoom.zoomWindowDuration, offset, 0)

export function openingZoomOf(limits: TrimLimits): TrimZoom {
  const { trimStart, trimEnd } = limits.initial
  return zoomOf(limits, (trimEnd - trimStart) * OPENING_MARGIN, (trimStart + trimEnd) / 2)
}

/** A drag near either end of the bar moves the view, the faster the nearer. */
export function edgePanOf(limits: TrimLimits, zoom: TrimZoom, fraction: number): TrimZoom {
  const depth = fraction - clamp(fraction, EDGE_ZONE, 1 - EDGE_ZONE)
  const speed = clamp(depth / EDGE_ZONE, -1, 1) * EDGE_PAN_PER_FRAME
  return scrolledTo(limits, zoom, timeAt(zoom, speed))
}

export function limitedStartOf(limits: TrimLimits, { trimEnd }: TrimRange, time: number): number {
  return Math.max(0, trimEnd - limits.maxTrimDuration, Math.min(time, trimEnd - SHORTEST_TRIM))
}

export function limitedEndOf(limits: TrimLimits, { trimStart }: TrimRange, time: number): number {
  const latest = Math.min(limits.mediaDuration, trimStart + limits.maxTrimDuration)
  return Math.min(latest, Math.max(time, trimStart + SHORTEST_TRIM))
}

/** A move counts from a pixel and a half, but always from half a second and never below a frame. */
export function hasTrimChanged(
  { initial }: TrimLimits,
  view: TrimRange & TrimZoom,
  barWidth: number,
): boolean {
  const tolerance = clamp((1.5 * view.zoomWindowDuration) / barWidth, 1 / 30, 0.5)
  return (
    Math.abs(view.trimStart - initial.trimStart) >= tolerance ||
    Math.abs(view.trimEnd - initial.trimEnd) >= tolerance
  )
}
