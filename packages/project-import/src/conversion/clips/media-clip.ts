/*
 * Turns one saved media clip into an audio, image, GIF, video or Lottie item, paired with the id
 * of the asset it uses. The values that the kinds share are first gathered into one reading, where
 * the timing depends on the speed, and the keyed box on the geometry, the tracks and the timing.
 * The item is then built from that reading by kind, a video is moved onto the frame grid, and
 * animations come last because they need the final duration. An undefined result means that there
 * is no item to place.
 */
import {
  type AudioTrack,
  type BlendMode,
  type Clip,
  type ClipStroke,
  type FramedClip,
  type LottieClip,
  type LottieOverride,
  type TextClip,
  WrapMode,
} from '@kavrix/editor-document'

import { convertClipStroke, readSceneClipEffects } from '../../effects/index.ts'
import { errorMessageOf, reporterBelow } from '../../issues/index.ts'
import {
  expectSavedNumber,
  ImportReadError,
  isFilledText,
  listOf,
  numberOr,
  ownValue,
  type SavedRecord,
  toTicks,
} from '../../saved-values.ts'
import { convertAnimationController } from '../../text/index.ts'
import { measuredClipDuration } from '../conversion-state.ts'
import { inlineAnimationOf, lottieAssetIdOf, readLottieOverrides } from '../saved-lottie.ts'
import { lottieScopePalette } from '../saved-palettes.ts'
import { isLottieClip } from '../saved-rows.ts'
import { type ClipSource, readBlend } from './clip-source.ts'
import {
  type ClipGeometry,
  framingOf,
  type MeasuredFrame,
  measuredFrameOf,
  readClipGeometry,
} from './geometry.ts'
import { type KeyedBox, keyedBoxOf } from './keyed-box.ts'
import { readPropertyTracks } from './property-tracks.ts'
import { readClipSound } from './sound.ts'
import { type ClipTiming, readClipTiming, snapToFrameGrid } from './timing.ts'

/**
 * The asset id travels beside the item, so adoptMediaItem can mark it as used without knowing
 * which field each kind keeps it in.
 */
export type ConvertedMedia = { item: Exclude<Clip, TextClip>; assetId: string }

/** Everything read of a saved clip, before it takes the form of one kind of item. */
type MediaReading = {
  frame?: MeasuredFrame
  speed: number
  wrap: WrapMode
  blend?: BlendMode
  geometry: ClipGeometry
  stroke?: ClipStroke
  timing: ClipTiming
  assetId: string
  opacity: number
  /**
   * Read and checked for each kind, though only audio clips and videos outside a frame pass it on.
   */
  sound: AudioTrack
  box: KeyedBox
}

/** A video, picture, sound, animation or frame. Throws for a malformed value. */
export function convertMediaClip(source: ClipSource): ConvertedMedia | undefined {
  const media = readMedia(source)
  if (!media) return undefined
  const { id, clip, path, report } = source
  const { assetId, speed, timing, sound, opacity, geometry } = media
  if (clip.type === 'audio') {
    // Pitch is kept unless the saved flag is exactly false, so a clip without the flag keeps it.
    const preservePitch = clip.perservePitch !== false
    // Audio leaves before the drawing steps, so it is neither snapped to the frame grid nor given
    // animations.
    return { assetId, item: { kind: 'audio', id, ...timing, speed, preservePitch, audio: sound } }
  }

  const drawn = isLottieClip(clip) ? lottieItemOf(source, media) : framedItemOf(source, media)
  // The snap changes the video in place and gives undefined when no whole frame is left of it.
  const item = drawn.kind === 'video' ? snapToFrameGrid(source, drawn) : drawn
  if (!item) return undefined
  // This has to follow the snap, which may have changed the duration that is passed on here.
  const animations = convertAnimationController(
    clip.animationController,
    geometry.style,
    reporterBelow(report, `${path}.animationController`, { clipId: id }),
    clip.propertyAnimator,
    { durationTicks: item.durationTicks, opacity },
  )
  if (animations.length > 0) item.animations = animations
  return { assetId, item }
}

function readMedia(source: ClipSource): MediaReading | undefined {
  const { state, clip, path, report, note } = source
  const frame = clip.type === 'FrameClip' ? measuredFrameOf(source) : undefined
  // An unmeasured frame leaves before its other fields are read, so a malformed speed or opacity
  // on it does not throw.
  if (clip.type === 'FrameClip' && !frame) {
    note(
      'frame-media-unavailable',
      '',
      'Frame cover fit requires source dimensions from async import',
    )
    return undefined
  }
  reportUndrawnFields(source)
  const speed = expectSavedNumber(clip.playbackSpeed ?? 1, 'playback speed')
  // The products of time and speed further down need a positive factor: zero would collapse the
  // content to one instant.
  if (speed <= 0) throw new ImportReadError('Playback speed must be positive')
  const wrap = readWrap(clip)
  const blend = readBlend(source, clip.blendMode, 'Blend mode is not supported yet')
  const geometry = readClipGeometry(source, frame)
  if (!geometry) return undefined
  const stroke = convertClipStroke(clip, report, path)
  // The duration may come from the measured media instead of the saved clip; measuredClipDuration
  // has then already divided it by the speed.
  const timing = readClipTiming(clip, measuredClipDuration(state, clip), speed, 'clip')
  if (!timing) return undefined

  const assetId = readAssetId(source)
  const opacity = expectSavedNumber(geometry.style.alpha ?? 1, 'clip opacity')
  const sound = readClipSound(source, assetId)
  // Opacity may be 0, 1 or anything between. Gain has only a lower bound, so a volume of 1.5
  // passes.
  if (opacity < 0 || opacity > 1 || sound.gain < 0) {
    throw new ImportReadError('Invalid saved opacity or gain')
  }
  const tracks = readPropertyTracks(source, geometry, speed)
  const box = keyedBoxOf(source, geometry, tracks, timing.contentInTicks)
  return { frame, speed, wrap, blend, geometry, stroke, timing, assetId, opacity, sound, box }
}

/**
 * Masks and a list of animators cost no more than a note, but animators that are no list throw and
 * end the conversion of the clip.
 */
function reportUndrawnFields({ clip, note }: ClipSource): void {
  if (listOf(clip.clipMasks).length > 0) {
    note(
      'sdk-only-clip-mask',
      '.clipMasks',
      'Clip masks are SDK-only authoring; clip drawn without them',
    )
  }
  const animators = clip.textAnimators ?? []
  if (!Array.isArray(animators)) throw new ImportReadError('Invalid text animators')
  if (animators.length > 0) {
    const message = 'Text animators on a media clip are not rendered'
    note('media-text-animators', '.textAnimators', message, { count: animators.length })
  }
}

/**
 * The type outranks the saved mode for GIFs and videos, so a GIF repeats even where 'clamp' was
 * saved. Other types take the saved mode, or 'clamp' without one, and an unknown mode throws.
 */
function readWrap({ type, wrapMode }: SavedRecord): WrapMode {
  if (type === 'gif') return 'repeat'
  if (type === 'video') return 'clamp'
  const wrap = WrapMode.options.find((mode) => mode === (wrapMode ?? 'clamp'))
  if (!wrap) throw new ImportReadError('Invalid wrap mode')
  return wrap
}

/**
 * Lottie clips and frames get an id made from the clip's own id. The other kinds, audio included,
 * need a saved media id and throw without one.
 */
function readAssetId({ id, clip }: ClipSource): string {
  if (isLottieClip(clip)) return lottieAssetIdOf(id)
  if (clip.type === 'FrameClip') return `frame:${id}`
  if (!isFilledText(clip.mediaDataId)) throw new ImportReadError('Saved video clip has no media ID')
  return clip.mediaDataId
}

function visualFieldsOf({ state, id, clip, path, report }: ClipSource, media: MediaReading) {
  const { timing, speed, opacity, blend, box } = media
  // Rotation is split off so that a zero is left out of the transform. The width and height of the
  // keyed box are written over those of the placement.
  const { rotation, ...placement } = media.geometry.reading.transform
  // This is the length of content covered, not of the clip: 2 seconds on the timeline at speed 1.5
  // cover 3 seconds of content.
  const spanTicks = Math.round(timing.durationTicks * speed)
  const overlays = state.effectOverlayMedia
  return {
    id,
    ...timing,
    transform: {
      ...placement,
      width: box.width,
      height: box.height,
      ...(rotation ? { rotation } : {}),
    },
    opacity,
    ...(clip.isVisible === false && { hidden: true }),
    effects: readSceneClipEffects(clip, timing.contentInTicks, spanTicks, path, report, overlays),
    ...(blend && { blend }),
    ...(Object.keys(box.tracks).length > 0 && { animation: box.tracks }),
  }
}

function lottieItemOf(source: ClipSource, media: MediaReading): LottieClip {
  const { speed, wrap, assetId } = media
  const overrides = readOverrides(source)
  return {
    kind: 'lottie',
    ...visualFieldsOf(source, media),
    speed,
    wrap,
    lottie: { assetId },
    ...(overrides.length > 0 && { overrides }),
  }
}

function readOverrides({ state, id, clip, path, report, note }: ClipSource): LottieOverride[] {
  // A fault here costs only the overrides: the error becomes a note, and the clip is still
  // imported without them.
  try {
    const animation = inlineAnimationOf(clip)
    if (animation !== undefined) {
      const scope = lottieScopePalette(state, id, path)
      return readLottieOverrides(
        animation,
        clip,
        scope,
        reporterBelow(report, path, { clipId: id }),
      )
    }
    const message = 'External Lottie JSON requires the async importer and JSON loader'
    note('lottie-json-unavailable', '.dataUrl', message)
  } catch (error) {
    note('lottie-property-invalid', '', errorMessageOf(error))
  }
  return []
}

function framedItemOf(source: ClipSource, media: MediaReading): FramedClip {
  const { clip } = source
  const { frame, speed, wrap, assetId, stroke, box } = media
  // Later spreads win, so the corner radius, stroke and mask of a measured frame replace fields of
  // the same name set before them.
  const fields = {
    ...visualFieldsOf(source, media),
    ...framingOf(media.geometry.reading, box.cornerRadius, 'zoom.factor' in box.tracks),
    ...(stroke && { stroke }),
    ...(frame && frameFieldsOf(frame, clip)),
  }
  // A frame is drawn as the kind its measured shape names, not by its clip type. Whatever is
  // neither a GIF nor a video becomes an image.
  const kind = frame?.shape.kind ?? clip.type
  if (kind === 'gif') return { kind, ...fields, speed, wrap, gif: { assetId } }
  if (kind !== 'video') return { kind: 'image', ...fields, image: { assetId } }
  // A video that comes from a frame gets no audio track.
  return {
    kind,
    ...fields,
    speed,
    wrap,
    preservePitch: clip.perservePitch !== false,
    video: { assetId, ...freezeOf(clip) },
    ...(!frame && { audio: media.sound }),
  }
}

function frameFieldsOf(
  { shape: { cornerRadius, stroke, mask } }: MeasuredFrame,
  clip: SavedRecord,
) {
  // A mirrored frame has a negative scale, and a border just as wide.
  const scale = Math.abs(numberOr(listOf(ownValue(clip.style, 'scale'))[1], 1))
  // The border follows the second number of the saved scale: a width of 4 at a scale of -0.5
  // becomes 2. Without a usable number the scale counts as 1.
  return {
    ...(cornerRadius && { cornerRadius }),
    ...(stroke && { stroke: { ...stroke, width: stroke.width * scale } }),
    ...(mask && { mask }),
  }
}

function freezeOf({ freezeTime }: SavedRecord): { freezeTicks?: number } {
  // Missing and null both mean no freeze, while 0 is kept as a freeze time and a negative time is
  // raised to 0.
  if (freezeTime === undefined || freezeTime === null) return {}
  return { freezeTicks: toTicks(Math.max(0, expectSavedNumber(freezeTime, 'freeze time'))) }
}
