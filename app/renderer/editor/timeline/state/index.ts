export { claimDrag, effectPresetDragType, hasLeft, transitionPresetDragType } from './drags.ts'
export { type PointerGesture, type PointerPlace, usePointerGesture } from './pointer-gesture.ts'
export {
  contentXOf,
  CurrentTimeline,
  playheadSecondsOf,
  type TimelineContext,
  type TimelineMediaStatus,
  type TimelinePresets,
  useLatestTimeline,
  useTimeline,
  useTimelineState,
} from './timeline-context.ts'
export {
  type ContextMenuOption,
  createTimelineUiStore,
  type TimelineDragPreview,
} from './ui-store.ts'
export {
  END_MARGIN_PX,
  MOUNT_OVERSCAN,
  overlapsSpan,
  type TickSpan,
  timelineVisibleRange,
  useMountedSpan,
  useViewport,
  type VisibleRange,
} from './viewport.ts'
