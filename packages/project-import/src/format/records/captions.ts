/*
 * Describes two saved forms of captions: clips with their own words and look, and subtitles kept
 * by a manager and the library. Groups of fields are spread into several shapes, so that a clip's
 * config and a preset's share layout and motion but differ in their text styles. The text policies
 * then use the results as payloads, or as the fields and custom data of a caption clip.
 */
import {
  boolean,
  each,
  list,
  number,
  numbers,
  object,
  oneOf,
  orNull,
  quad,
  type Stored,
  text,
} from '../shape.ts'
import { positionAnchorFields, timeAnchorFields } from './anchors.ts'
import {
  dropShadowNumbers,
  fontStyle,
  gradient,
  lineJoin,
  textAlign,
  textBackground,
  textDecoration,
  textStyle,
  textTransform,
} from './text-styles.ts'

/** Its times are milliseconds from the start of the caption's source. */
const subtitleWord = object({
  ...each(number, 'id', 'start', 'end', 'phrase'),
  text,
  lineBreak: boolean,
})

/**
 * Without `as const` the list would be a `string[]`, and the types built from it would lose the
 * names. Words and lines take their entry from this same list.
 */
export const CAPTION_ENTRY_NAMES = [
  'none',
  'reveal',
  'pop',
  'slideUp',
  'flick',
  'floatDown',
  'waveUp',
  'textSlideUp',
] as const

export const CAPTION_LOOP_NAMES = [
  'none',
  'wave',
  'jitter',
  'charBlink',
  'charTilt',
  'charBounce',
  'charScaleRipple',
  'softBounce',
  'scalePulse',
  'softDefocus',
] as const

/**
 * Both `captionConfig` and `presetConfig` spread this group, so a member added here is accepted in
 * a clip's own config and in a preset's.
 */
const layoutAndMotionFields = {
  ...each(number, 'scale', 'maxLines', 'maxWordsPerLine', 'maxWidth', 'maxSilentDuration'),
  ...each(boolean, 'keepWordStyle', 'keepLineStyle'),
  ...each(oneOf(...CAPTION_ENTRY_NAMES), 'wordAnimation', 'lineAnimation'),
  ...each(number, 'wordAnimationDuration', 'lineAnimationDuration'),
  loopAnimation: oneOf(...CAPTION_LOOP_NAMES),
  ...each(number, 'loopAnimationDuration', 'loopAnimationAmplitude'),
  loopAnimationParams: numbers(
    'travel',
    'rotation',
    'rotationMin',
    'rotationMax',
    'scale',
    'opacity',
    'blur',
    'period',
    'stagger',
    'wiggleSpeed',
  ),
}

/**
 * The three styles use `textStyle` here but the flatter `presetStyle` in a preset, which has no
 * `bottomOffset` either. The two configs therefore need separate handling.
 */
const captionConfig = object({
  ...layoutAndMotionFields,
  bottomOffset: number,
  ...each(textStyle, 'baseStyle', 'activeWordStyle', 'activeLineStyle'),
})

/**
 * Shared by the styles of presets and of the built-in subtitles, so a change here reaches both.
 */
const plainTypeFields = {
  ...each(text, 'fontFamily', 'fontWeight', 'dropShadowColor', 'backgroundColor'),
  ...each(number, 'fontSize', 'letterSpacing', 'strokeThickness', 'padding'),
  dropShadow: boolean,
  ...dropShadowNumbers,
}

/**
 * A background can be saved in several ways side by side: a flat colour with `padding`, a
 * gradient, or a list of backgrounds. The shape does not say which of them wins.
 */
const presetStyle = object({
  ...plainTypeFields,
  ...each(text, 'fill', 'stroke'),
  fontStyle: oneOf('normal', 'italic'),
  align: textAlign,
  ...each(number, 'lineHeight', 'leading', 'wordSpacing', 'dropShadowStrength'),
  ...each(number, 'backgroundOpacity', 'borderRadius'),
  lineJoin,
  backgroundGradient: gradient,
  background: list(textBackground),
  boxPadding: quad,
  textDecoration,
  textTransform,
})

const presetConfig = object({
  ...layoutAndMotionFields,
  ...each(presetStyle, 'baseStyle', 'activeWordStyle', 'activeLineStyle'),
})

export const captionReference = object({
  captionStyleId: number,
  captionStyleConfig: presetConfig,
  ...timeAnchorFields,
  ...positionAnchorFields,
})

export const captionClipFields = {
  config: captionConfig,
  subtitlesUrl: text,
  subtitles: list(subtitleWord),
}

/**
 * The style's number and the preset's config can stand here and again inside `captionReference`.
 * Nothing in the shape makes the two copies agree.
 */
export const captionClipKeys = {
  ...each(text, 'videoClipId', 'referenceClipId', 'subtitleLocale', 'captionStyleName'),
  captionStyleId: number,
  captionReference,
  captionPresetConfig: presetConfig,
}

/**
 * Main and highlighted text both take these fields; wrapping and line spacing belong to the main
 * text only.
 */
const subtitlesStyleFields = {
  ...plainTypeFields,
  ...each(text, 'color', 'strokeColor'),
  fontStyle,
  ...each(number, 'backgroundPadding', 'backgroundCornerRadius'),
}

/**
 * Each entry of `position` may be null by itself, so one being set says nothing about the other.
 */
export const subtitlesManager = object({
  textMode: oneOf('full', 'partial'),
  highlightEnabled: boolean,
  highlightAnimation: oneOf('none', 'pop', 'pop_rotate', 'wiggle'),
  highlightAnimationSpeed: number,
  mainTextStyle: object({
    ...subtitlesStyleFields,
    ...each(number, 'wordWrapWidth', 'leading', 'lineHeight'),
    wordWrap: boolean,
  }),
  highlightTextStyle: object(subtitlesStyleFields),
  position: list(orNull(number), 2),
  scale: number,
})
export type LegacySubtitlesManager = Stored<typeof subtitlesManager>

/**
 * `wordTimings` is a bare list of numbers, and the shape does not tie its length to the words in
 * `text`.
 */
export const librarySubtitles = object({
  ...each(text, 'id', 'language'),
  duration: number,
  textBlocks: list(object({ text, time: number, duration: number, wordTimings: list(number) })),
})
export type LegacySubtitles = Stored<typeof librarySubtitles>
