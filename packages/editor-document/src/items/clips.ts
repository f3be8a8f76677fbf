/*
 * Defines the schema of each kind of clip and of the row effect, with the static types inferred
 * from them. Plain objects of fields are spread into one another, from timing through visual to
 * framed fields, and each kind adds its own source and extras. The literal kind in every item
 * schema is what the unions over timeline items choose by, so a field changed in a shared object
 * changes every kind that spreads it.
 */
import { PhaseAnimation, TextAnimation } from '../animation/index.ts'
import { CaptionOverride } from '../captions/index.ts'
import { BlendMode, Effect, EffectWindow, Transition } from '../effects/index.ts'
import { KeyframeTrack } from '../keyframes/index.ts'
import { LottieOverride } from '../lottie-override.ts'
import {
  fraction,
  idText,
  positiveNumber,
  positiveTickCount,
  signedTickCount,
  tickCount,
  z,
} from '../schema.ts'
import { AudioTrack } from '../sound.ts'
import { TextDefinition } from '../text/index.ts'
import { Backdrop } from './backdrop.ts'
import {
  ClipLayout,
  ClipMask,
  ClipStroke,
  ColorAdjustments,
  CornerRadii,
  Crop,
  Lut,
  Transform,
  Zoom,
} from './framing.ts'

const track = KeyframeTrack.optional()

/** Starts count from the start of the row, or in the content time of the enclosing group. */
const itemFields = {
  id: idText,
  startTicks: tickCount,
  durationTicks: positiveTickCount,
  contentInTicks: signedTickCount,
}

/**
 * Audio clips and row effects do not spread these, which is why they carry no hidden flag or
 * outgoing transition.
 */
const visualFields = {
  ...itemFields,
  transform: Transform,
  opacity: fraction.optional(),
  hidden: z.boolean().optional(),
  effects: z.array(EffectWindow).optional(),
  blend: BlendMode.optional(),
  transitionOut: Transition.optional(),
}

/**
 * Keys are flat strings with a dot in them, not nested objects, and each track may be missing on
 * its own.
 */
const boxTracks = {
  'transform.x': track,
  'transform.y': track,
  'transform.width': track,
  'transform.height': track,
  'transform.rotation': track,
  opacity: track,
}

/**
 * Shared by video, image and gif. The animation object repeats the box tracks and adds tracks for
 * zoom, crop and corners, which the other visual kinds have no fields for.
 */
const framedFields = {
  ...visualFields,
  crop: Crop.optional(),
  zoom: Zoom.optional(),
  cornerRadius: CornerRadii.optional(),
  stroke: ClipStroke.optional(),
  mask: ClipMask.optional(),
  lut: Lut.optional(),
  colorAdjustments: ColorAdjustments.optional(),
  layout: ClipLayout.optional(),
  backdrop: Backdrop.optional(),
  animations: z.array(PhaseAnimation).optional(),
  animation: z
    .object({
      ...boxTracks,
      'zoom.factor': track,
      'zoom.centerX': track,
      'zoom.centerY': track,
      'crop.left': track,
      'crop.top': track,
      'crop.right': track,
      'crop.bottom': track,
      'cornerRadius.tl': track,
      'cornerRadius.tr': track,
      'cornerRadius.br': track,
      'cornerRadius.bl': track,
    })
    .optional(),
}

/** What a clip shows outside its source. */
export const WrapMode = z.enum(['clamp', 'repeat', 'ping_pong', 'empty'])
export type WrapMode = z.infer<typeof WrapMode>

/**
 * The wrap mode must be given, while the speed may be left out; row-moments.ts reads a missing
 * speed as 1.
 */
const playbackFields = { speed: positiveNumber.optional(), wrap: WrapMode }

const asset = z.object({ assetId: idText })

/**
 * Besides the framed picture, a video may hold a sound track and its own caption settings; an
 * absent track is valid, unlike in an audio clip.
 */
export const VideoClip = z.object({
  kind: z.literal('video'),
  ...framedFields,
  ...playbackFields,
  preservePitch: z.boolean().optional(),
  video: asset.extend({ freezeTicks: tickCount.optional() }),
  audio: AudioTrack.optional(),
  captioned: CaptionOverride.optional(),
})
export type VideoClip = z.infer<typeof VideoClip>

export const ImageClip = z.object({ kind: z.literal('image'), ...framedFields, image: asset })
export type ImageClip = z.infer<typeof ImageClip>

export const GifClip = z.object({
  kind: z.literal('gif'),
  ...framedFields,
  ...playbackFields,
  gif: asset,
})
export type GifClip = z.infer<typeof GifClip>

/**
 * Takes the visual fields without the framed ones, so backdrop and animations are listed again
 * here, and its tracks stop at the box and opacity.
 */
export const LottieClip = z.object({
  kind: z.literal('lottie'),
  ...visualFields,
  ...playbackFields,
  lottie: asset,
  overrides: z.array(LottieOverride).optional(),
  backdrop: Backdrop.optional(),
  animations: z.array(PhaseAnimation).optional(),
  animation: z.object(boxTracks).optional(),
})
export type LottieClip = z.infer<typeof LottieClip>

/**
 * Bounds: the transform is the box that the text is laid out in. Intrinsic: the transform scales
 * the text's own size, and the anchor is the point of the box that stands at its position.
 */
export const TextSizing = z.discriminatedUnion('mode', [
  z.object({ mode: z.literal('bounds') }),
  z.object({ mode: z.literal('intrinsic'), anchorX: fraction, anchorY: fraction }),
])
export type TextSizing = z.infer<typeof TextSizing>

/**
 * Has neither speed nor wrap mode, and its animations follow a text schema of their own instead of
 * the phase animations of the other visual clips.
 */
export const TextClip = z.object({
  kind: z.literal('text'),
  ...visualFields,
  text: TextDefinition,
  sizing: TextSizing,
  animations: z.array(TextAnimation).optional(),
  animation: z.object(boxTracks).optional(),
})
export type TextClip = z.infer<typeof TextClip>

/**
 * Built on the bare timing fields, with a speed but no wrap mode.
 */
export const AudioClip = z.object({
  kind: z.literal('audio'),
  ...itemFields,
  speed: positiveNumber.optional(),
  preservePitch: z.boolean().optional(),
  audio: AudioTrack,
})
export type AudioClip = z.infer<typeof AudioClip>

/** An effect on a row of its own, acting on everything below it. */
export const RowEffect = z.object({ kind: z.literal('effect'), ...itemFields, effect: Effect })
export type RowEffect = z.infer<typeof RowEffect>

export type FramedClip = VideoClip | ImageClip | GifClip
export type VisualClip = FramedClip | LottieClip | TextClip
/**
 * Row effects stay out of this union, and since group children are typed as clips or groups, an
 * effect can stand on a row but not inside a group.
 */
export type Clip = VisualClip | AudioClip
