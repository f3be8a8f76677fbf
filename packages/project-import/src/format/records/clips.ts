/*
 * Describes what clips save: the geometry of their style, the fields they share, and the extras of
 * sounds, videos and groups. These are loose groups of fields and not finished shapes, because the
 * owner of a clip spreads the shared group together with that of its type. Fields whose shape
 * belongs to a policy name it by key and state their stored type by hand. `LegacyClip` joins the
 * groups into one type for the code that reads clips.
 */
import {
  boolean,
  delegated,
  each,
  list,
  number,
  oneOf,
  orNull,
  pair,
  quad,
  type Stored,
  type StoredFields,
  text,
} from '../shape.ts'
import type { LegacyAnimationController, LegacyPropertyAnimator } from './animation.ts'
import type { captionClipFields } from './captions.ts'
import type { blendMode, effectClipFields, LegacyEffect, LegacyFilter } from './effects.ts'
import type {
  frameClipFields,
  gradientClipFields,
  LegacyClipMask,
  LegacyColorReference,
  LegacyFrameStyle,
  lottieClipFields,
} from './graphics.ts'
import type { LegacyPalette } from './scenes.ts'
import type { textClipFields } from './text-clips.ts'
import type { LegacyClipTextStyle } from './text-styles.ts'

/** The geometry of every visual clip, in pixels of the display and radians. */
export const clipStyleFields = {
  ...each(text, 'clipId', 'mediaDataId'),
  ...each(number, 'alpha', 'rotation', 'zIndex', 'width', 'height'),
  ...each(pair, 'position', 'scale', 'cropOffset', 'zoom'),
  ...each(quad, 'crop', 'cornerRadius'),
  relativeCornerRadius: delegated<boolean>('A.relativeCornerRadius', false),
}
type LegacyClipStyle = StoredFields<typeof clipStyleFields>

/** Times are seconds; `startTime` and `duration` describe the clip before its trims. */
export const clipFields = {
  ...each(text, 'id', 'type', 'name', 'mediaDataId'),
  subtitlesId: delegated<string>('D.subtitlesId', ''),
  subtitlesOffset: delegated<number>('D.subtitlesOffset', 0),
  ...each(number, 'startTime', 'duration', 'leftTrim', 'rightTrim'),
  filters: delegated<LegacyFilter[]>('EF.filters', []),
  effects: delegated<LegacyEffect[]>('EF.effects', []),
  wrapMode: oneOf('clamp', 'repeat', 'ping_pong', 'empty'),
  blendMode: delegated<Stored<typeof blendMode>>('EF.blendMode', 'normal'),
  text: delegated<string>('C.text', ''),
  animationController: delegated<LegacyAnimationController>('C.animationController'),
  isVisible: boolean,
  clipMasks: delegated<LegacyClipMask[]>('G.clipMasks', []),
  propertyAnimator: delegated<LegacyPropertyAnimator>('C.propertyAnimator'),
}

/**
 * Videos spread this group too, so a field added here is accepted for both.
 */
export const audioFields = {
  ...each(number, 'volume', 'playbackSpeed', 'volumeFadeInDuration', 'volumeFadeOutDuration'),
  // The format itself misspells the second name.
  ...each(boolean, 'muted', 'perservePitch'),
  ...each(text, 'volumeFadeInCurve', 'volumeFadeOutCurve'),
}

/**
 * The type argument is written by hand, while the shape stands under `B.freezeTime` in the
 * policies, so a change to one needs the same change to the other.
 */
export const videoFields = { ...audioFields, freezeTime: delegated<number>('B.freezeTime') }

/**
 * Maps are typed as lists of pairs, so `textProperties` could hold `[['title', ['a', 'b']]]`. Its
 * policy key is `H.groupTextProperties`, while the three fields after it keep their own names in
 * their keys.
 */
export const groupFields = {
  groupId: text,
  groupClips: list(text),
  opacity: number,
  textProperties: delegated<[string, string[]][]>('H.groupTextProperties'),
  propertiesTextReferences: delegated<[string, string][]>('H.propertiesTextReferences'),
  colorReferences: delegated<[number, LegacyColorReference[]][]>('H.colorReferences'),
  currentPalette: delegated<LegacyPalette | null>('H.currentPalette'),
  availablePalettesIds: list(number),
}

/**
 * These are keys of the custom data and not fields of the clip. `groupId` occurs in both places,
 * but only here is it wrapped in `orNull`.
 */
export const clipKeys = {
  locked: orNull(boolean),
  groupId: orNull(text),
  cornerRadiusPercent: delegated('A.cornerRadiusPercent'),
  crop: delegated('A.crop'),
  referenceFaceInAsset: delegated('A.referenceFaceInAsset'),
}

/**
 * As a list of pairs it can hold the same key twice, and finding a value takes a search or a map
 * built first.
 */
export type LegacyCustomData = [key: string, value: unknown][]

/**
 * The fields of all kinds of clip together. The reader has checked those of the clip's own
 * `type`; a field of another kind is unknown to it and may hold anything.
 */
export type LegacyClip = StoredFields<
  typeof clipFields &
    typeof videoFields &
    typeof groupFields &
    typeof lottieClipFields &
    typeof frameClipFields &
    typeof gradientClipFields &
    typeof effectClipFields &
    typeof textClipFields &
    typeof captionClipFields
> & {
  /**
   * The intersection makes `id` a required string, whatever the field groups say of it.
   */
  id: string
  /**
   * The clip's owner skips `style`, so the type adds it here by hand. It may be missing or null,
   * and it joins the members of geometry, text and frames whatever the clip's type is.
   */
  style?: (LegacyClipStyle & LegacyClipTextStyle & LegacyFrameStyle) | null
  customData?: LegacyCustomData
}
