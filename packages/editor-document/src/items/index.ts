export { Backdrop, TimelineBackdrop } from './backdrop.ts'
export {
  AudioClip,
  type Clip,
  type FramedClip,
  GifClip,
  ImageClip,
  LottieClip,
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
export {
  allLayers,
  type Composition,
  compositionFields,
  CompositionTimeline,
  Display,
  type GroupChild,
  GroupItem,
  isVisualClip,
  Layer,
  MediaKind,
  TimelineItem,
} from './timeline.ts'
