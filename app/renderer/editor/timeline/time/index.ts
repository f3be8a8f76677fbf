export { clamp } from './clamp.ts'
export { nearestFrameTicks, snapToFrame } from './frame-grid.ts'
export { clipEdgeTimes, seekTargetOf, snapGestureTime } from './snapping.ts'
export {
  formatTimecode,
  formatTimelineTime,
  formatTimeRange,
  rulerIntervals,
} from './time-labels.ts'
export { useTimelineZoom } from './use-timeline-zoom.ts'
export {
  pixelsPerSecondAt,
  sliderFromZoom,
  timelineWidthPx,
  type TimelineZoom,
  wheelZoomFactor,
  type ZoomBounds,
  zoomBounds,
  zoomFromSlider,
  zoomSliderStep,
} from './zoom.ts'
