export { clamp } from './clamp.ts'
export { nearestFrameTicks } from './frame-grid.ts'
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
  type TimelineZoom,
  wheelZoomFactor,
  type ZoomBounds,
  zoomFromSlider,
  zoomSliderStep,
} from './zoom.ts'
