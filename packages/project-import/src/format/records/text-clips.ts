/*
 * Describes the members that text clips store beyond their base style: animations, animators,
 * style runs and spacing. Selectors and easing curves are built first, then placed in
 * `textAnimator`, which `textClipFields` holds as a list. `textClipFields` is a bare record for
 * spreading into a clip's object.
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
  pair,
  type Stored,
  text,
  union,
} from '../shape.ts'
import { handleFields } from './animation.ts'
import { runStyle } from './text-styles.ts'

/**
 * One cubic handle description serves the range selector's easing and both of the animator's
 * easings.
 */
const easingCurve = object(handleFields)
const selectorMode = oneOf('add', 'subtract', 'intersect', 'min', 'max', 'difference')

/**
 * Spread into both the animator and the clip, so either level can carry its own grouping.
 */
const groupingFields = {
  anchorGrouping: oneOf('character', 'word', 'line', 'all'),
  groupingAlignment: pair,
}

/**
 * The fixed `kind` separates this from `wigglySelector` where the two meet in a union.
 */
const rangeSelector = object({
  kind: oneOf('range'),
  basedOn: oneOf('chars', 'words', 'lines', 'all'),
  ...each(
    number,
    'start',
    'end',
    'offset',
    'feather',
    'easeHigh',
    'easeLow',
    'amount',
    'randomSeed',
  ),
  shape: oneOf('square', 'ramp_up', 'ramp_down', 'triangle', 'smooth'),
  mode: selectorMode,
  randomizeOrder: boolean,
  easing: easingCurve,
  gsapEase: text,
})

const wigglySelector = object({
  kind: oneOf('wiggly'),
  mode: selectorMode,
  ...each(number, 'maxAmount', 'minAmount', 'wigglesPerSecond', 'correlation', 'randomSeed'),
})

/**
 * An animator may carry a single `selector`, a list of `selectors`, or both. The single one must
 * be a range; a wiggly selector fits only in the list.
 */
const textAnimator = object({
  ...each(text, 'id', 'label', 'timeGsapEase', 'staggerGsapEase'),
  ...each(boolean, 'enabled', 'staggerReverse', 'loopMirror'),
  phase: oneOf('in', 'out', 'loop'),
  selector: rangeSelector,
  selectors: list(union(rangeSelector, wigglySelector)),
  properties: object({
    ...each(number, 'x', 'y', 'rotation', 'scaleX', 'scaleY', 'skewX', 'skewY', 'opacity', 'blur'),
    ...each(number, 'tracking', 'leading', 'charOffset', 'charValue'),
    fillColor: text,
    charRange: oneOf('preserve', 'full'),
  }),
  ...each(number, 'duration', 'delay', 'stagger', 'loopStagger'),
  ...each(easingCurve, 'timeEasing', 'staggerEasing'),
  ...groupingFields,
})
export type LegacyTextAnimator = Stored<typeof textAnimator>

/**
 * Null is an accepted value as well as an absent member, so consumers have to handle both.
 */
const clipAnimation = orNull(
  object({
    ...each(text, 'id', 'ease'),
    container: oneOf('chars', 'words', 'lines'),
    ...each(number, 'stagger', 'duration', 'outDelay', 'alpha', 'scale', 'scaleX', 'scaleY'),
    ...each(number, 'x', 'y', 'rotation', 'skewX', 'skewY', 'letterSpacing'),
    ...each(boolean, 'in', 'out', 'reverse', 'randomize'),
  }),
)

/**
 * The null belongs to the whole animation; its three amounts are plain numbers when present.
 */
const spacingAnimation = orNull(numbers('inAmount', 'outAmount', 'base'))

export const textClipFields = {
  animation: clipAnimation,
  textAnimators: list(textAnimator),
  styleRuns: list(object({ start: number, end: number, style: runStyle })),
  sourcePresetIds: object(each(text, 'in', 'out', 'loop')),
  ...each(spacingAnimation, 'letterSpacingAnimation', 'lineHeightAnimation'),
  ...groupingFields,
}
