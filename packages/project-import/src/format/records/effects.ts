/*
 * Declares the saved form of filters, effects, transitions and their overlays as shape
 * descriptors, plain data built once when the module loads. Small enums and value unions come
 * first, then records for applied items, then library entries, and last the groups of clip keys.
 * Names ending in `Fields` or `Keys` are bare member records meant for spreading into a larger
 * object, while the others are finished descriptors. The `Legacy` types are derived from the
 * descriptors through `Stored`, so a changed descriptor changes its type as well.
 */
import {
  boolean,
  dictionary,
  each,
  list,
  nonRendering,
  number,
  numbers,
  object,
  oneOf,
  orNull,
  type Stored,
  text,
  textMap,
  union,
} from '../shape.ts'
import { timeAnchorFields } from './anchors.ts'
import { handleFields, valueType } from './animation.ts'
import { palette } from './scenes.ts'

/**
 * Holds the lower-case spellings; `overlayBlendMode` lists the same four modes in upper case, so
 * the two cannot stand in for each other.
 */
export const blendMode = oneOf('normal', 'add', 'screen', 'multiply')

const overlayBlendMode = oneOf('NORMAL', 'ADD', 'SCREEN', 'MULTIPLY')
const overlayFit = oneOf('LOOP', 'STRETCH')

/**
 * A flat list must hold one kind of value: `[1, 2]` fits `list(number)`, but `[1, true]` fits no
 * alternative. Nested lists are described for numbers alone, as in `[[1, 0], [0, 1]]`.
 */
const uniformValue = union(
  number,
  boolean,
  text,
  list(number),
  list(boolean),
  list(text),
  list(list(number)),
)
/**
 * Typed as a list of `[name, value]` pairs, not as a record, so code that uses `properties` has to
 * walk the entries.
 */
const uniformMap = textMap(uniformValue)

export const filter = object({
  ...each(text, 'id', 'filterId', 'provider', 'clipId'),
  intensity: number,
})
export type LegacyFilter = Stored<typeof filter>

export const effect = object({
  ...each(text, 'id', 'effectId', 'provider', 'clipId'),
  properties: uniformMap,
})
export type LegacyEffect = Stored<typeof effect>

export const transition = object({
  ...each(text, 'id', 'startClipId', 'endClipId', 'transitionId', 'provider'),
  ...each(number, 'inDuration', 'outDuration'),
  properties: uniformMap,
})
export type LegacyTransition = Stored<typeof transition>

/**
 * The member `overlayBlendMode` takes the lower-case `blendMode` here, not the upper-case constant
 * that shares its name.
 */
export const transitionInstance = object({
  ...each(text, 'presetId', 'overlayClipId'),
  ...each(palette, 'palette', 'authoringPalette'),
  overlayBlendMode: blendMode,
  ...nonRendering({ lottieColors: dictionary(list(number)) }),
})

const propertyDescription = object({
  ...each(text, 'name', 'label', 'description'),
  type: valueType,
  defaultValue: uniformValue,
  ...each(union(number, list(number)), 'min', 'max', 'step'),
  initOnly: boolean,
})

/**
 * WebGL's numeric wrap constants; `wrapMode` is therefore stored as a number such as 10497, not as
 * a word.
 */
const CLAMP_TO_EDGE = 33_071
const REPEAT = 10_497
const MIRRORED_REPEAT = 33_648

const inputTexture = object({
  ...each(text, 'name', 'url'),
  wrapMode: oneOf(CLAMP_TO_EDGE, REPEAT, MIRRORED_REPEAT),
  scaleMode: oneOf(0, 1),
  mipmap: oneOf(0, 1, 2),
})

/**
 * Kept as a bare record so that the effect, filter and transition libraries can each spread it
 * beside their own members.
 */
const libraryEntryFields = each(text, 'id', 'name', 'provider')
const shaderInputFields = {
  properties: list(propertyDescription),
  inputTextures: list(inputTexture),
}

/** The shader sources of a library are never run: the native catalogues draw instead. */
export const effectData = object({
  ...libraryEntryFields,
  ...shaderInputFields,
  fragmentSrc: text,
  ...each(boolean, 'autoFit', 'noTransform'),
  blendMode,
  padding: number,
})
export type LegacyEffectData = Stored<typeof effectData>

export const filterData = object({ ...libraryEntryFields, lutUrl: text })
export type LegacyFilterData = Stored<typeof filterData>

export const transitionData = object({
  ...libraryEntryFields,
  ...shaderInputFields,
  transitionSrc: text,
})
export type LegacyTransitionData = Stored<typeof transitionData>

/**
 * These three texts may be null, whereas `sceneClipEffect` describes the same names as plain text.
 * Changing this record also changes both smart-template effect lists, which reach it through
 * `effectWindowFields`.
 */
export const effectClipFields = {
  sceneEffectId: text,
  sliderValues: dictionary(number),
  ...each(orNull(text), 'presetId', 'presetName', 'overlayUrl'),
}

const sceneClipEffect = object({
  ...each(text, 'sceneEffectId', 'presetId', 'presetName', 'overlayUrl'),
  ...each(number, 'startOffset', 'endOffset'),
  sliderValues: dictionary(number),
  overlayBlendMode,
  overlayFit,
})

/**
 * Each key of `sliderKeyframes` leads to a list of keyframes, for example `{ a: [{ time: 0, value:
 * 1, hold: true }] }`, with the handle members beside those three.
 */
const effectWindowFields = {
  ...timeAnchorFields,
  ...each(number, 'startTimeOffset', 'endTimeOffset'),
  ...effectClipFields,
  overlayBlendMode: orNull(overlayBlendMode),
  overlayFit: orNull(overlayFit),
  hasAuthoredWindow: boolean,
  sliderKeyframes: dictionary(
    list(object({ time: number, value: number, hold: boolean, ...handleFields })),
  ),
}

/**
 * The row effects are the window fields plus `scope` and `row`; the clip effects use the window
 * fields alone, so a member added to the window reaches both.
 */
export const effectKeys = {
  isTransitionClip: boolean,
  sceneClipEffects: orNull(dictionary(sceneClipEffect)),
  effectOverlayClipIds: orNull(list(text)),
  ...each(orNull(overlayFit), 'effectOverlayFit', 'effectOverlayPresetFit'),
  effectOverlayBlendMode: orNull(overlayBlendMode),
  smartTemplateRowEffects: list(
    object({ ...effectWindowFields, scope: oneOf('scene', 'frame'), row: number }),
  ),
  smartTemplateClipEffects: list(object(effectWindowFields)),
  smartTemplateEffectAnchors: numbers('primaryTrigger', 'secondaryTrigger'),
}

export const overlayKeys = {
  ...each(boolean, 'isEffectOverlayClip', 'effectOverlayNeedsFit', 'isTransitionOverlayClip'),
  ...each(text, 'effectOverlayOwnerClipId', 'effectOverlayUrl'),
  ...each(text, 'transitionInstanceId', 'transitionOverlayUrl'),
  ...each(number, 'effectOverlayNaturalDuration', 'transitionOverlayNaturalDuration'),
  effectOverlayContainer: numbers('x', 'y', 'width', 'height', 'rotation'),
}
