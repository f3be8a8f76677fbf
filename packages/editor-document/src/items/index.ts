export { Backdrop, TimelineBackdrop } from './backdrop.ts'
export {
  AudioClip,
  type Clip,
  type FramedClip,
  GifClip,
  ImageClip,
  LottieClip,
  RowEffect,
  TextClip,
  TextSizing,
  VideoClip,
  type VisualClip,
  WrapMode,
} from './clips.ts'
export {
  ClipLayout,
  ClipMask,
  ClipStroke,
  ColorAdjustments,
  CornerRadii,
  Crop,
  LayoutCell,
  Lut,
  Transform,
  Zoom,
} from './framing.ts'
export { isFramedClip, isHeardClip, isPlayedClip, isVisualClip } from './item-kinds.ts'
export {
  allLayers,
  type Composition,
  compositionFields,
  CompositionTimeline,
  CutMaterial,
  Display,
  type GroupChild,
  GroupItem,
  Layer,
  MediaKind,
  TimelineItem,
} from './timeline.ts'
export { mapClipsDeep, mapLayers } from './map-clips.ts'
