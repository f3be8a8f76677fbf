/*
 * Describes two saved forms of motion: tracks of keyframes for single properties, and named
 * animations for a clip's entry, exit and loop. Small shapes are nested into `propertyAnimator`
 * and `animationController`, and the stored types are derived from those two, so a change of shape
 * changes the type as well.
 */
import {
  boolean,
  customData,
  each,
  list,
  number,
  numbers,
  object,
  oneOf,
  type Stored,
  text,
  textMap,
  union,
} from '../shape.ts'

const VALUE_KINDS = [
  'number',
  'vector2',
  'vector3',
  'vector4',
  'rgb',
  'rgba',
  'matrix2',
  'matrix3',
  'matrix4',
  'string',
  'boolean',
  'other',
] as const
const EASING_FAMILIES = [
  'linear',
  'quadratic',
  'cubic',
  'quartic',
  'quintic',
  'sinusoidal',
  'exponential',
  'circular',
  'elastic',
  'back',
  'bounce',
] as const

/**
 * Each kind is accepted alone and with the suffix `Array`, so the 12 kinds give 24 names, such as
 * `rgb` and `rgbArray`.
 */
export const valueType = oneOf(...VALUE_KINDS.flatMap((kind) => [kind, `${kind}Array` as const]))

export const handleFields = each(numbers('time', 'value'), 'handleIn', 'handleOut')

/**
 * Nothing here ties the value to the `type` of its track, so code that reads a track must not
 * assume that the two agree.
 */
const keyedValue = union(number, list(number), text, boolean)

/** Its time counts in seconds from the untrimmed start of the clip. */
const keyframe = object({ time: number, value: keyedValue, ...handleFields, hold: boolean })

const propertyTrack = object({
  property: text,
  type: valueType,
  keyframes: list(keyframe),
  defaults: object({ ...handleFields, hold: boolean }),
  customData: customData({}),
})

export const propertyAnimator = object({
  tracks: list(propertyTrack),
  initialValues: textMap(keyedValue),
})
export type LegacyPropertyAnimator = Stored<typeof propertyAnimator>

const outOfRangeFields = each(oneOf('none', 'extend', 'loop'), 'inOutOfRange', 'outOutOfRange')

/**
 * The 11 families give 33 names, such as `cubicInOut`. A bare family name such as `linear` is not
 * among them.
 */
const easingName = oneOf(
  ...EASING_FAMILIES.flatMap((name) => [`${name}In`, `${name}Out`, `${name}InOut`] as const),
)

const genericKeyframe = object({
  time: number,
  value: union(text, number),
  easing: easingName,
  space: oneOf(0, 1, 2, 3, 4),
  relativeProperty: text,
})

const genericAnimation = object({
  name: text,
  ...each(number, 'speed', 'offset', 'amplification'),
  ...outOfRangeFields,
  propertyAnimations: list(
    object({ property: text, ...outOfRangeFields, keyframes: list(genericKeyframe) }),
  ),
})

export const animationController = object({
  ...each(genericAnimation, 'animationDataIn', 'animationDataOut', 'animationDataLoop'),
  ...each(
    number,
    'animationInDuration',
    'animationOutDuration',
    'animationLoopCount',
    'loopSmoothing',
  ),
})
export type LegacyAnimationController = Stored<typeof animationController>
