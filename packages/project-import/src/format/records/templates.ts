/*
 * Describes the reference data that ties a template's clips, keyframes and captions to times and
 * positions. The clip and keyframe descriptors are built from shared anchor fields and then
 * gathered in `templateReferenceFields`. That record passes through `nonRendering`, which wraps
 * each top-level member and leaves the members nested inside it unmarked.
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
  pair,
  quad,
  text,
  union,
} from '../shape.ts'
import {
  GROUP_TIMES,
  positionAnchorFields,
  positionReference,
  timeAnchorFields,
} from './anchors.ts'
import { handleFields } from './animation.ts'
import { captionReference } from './captions.ts'
import { runStyle } from './text-styles.ts'

/**
 * One list feeds both the `timeReference` enum and the member names of
 * `smartTemplateMultiBrollAnchors`, so a name added here is accepted in both. `as const` keeps the
 * literal names in the derived types.
 */
const BROLL_TIMES = ['firstBrollStart', 'firstBrollEnd', 'lastBrollStart', 'lastBrollEnd'] as const

/**
 * Time and position anchors are spread in from the shared module, so this object accepts their
 * members beside its own.
 */
const clipReference = object({
  ...timeAnchorFields,
  ...positionAnchorFields,
  ...each(number, 'startTimeOffset', 'endTimeOffset', 'widthOffsetPercent'),
  ...each(boolean, 'positionXMirror', 'isReferenceClip', 'isBRollClip', 'isGlobalClip'),
  ...each(boolean, 'isTransitionClip', 'isWordAudioClip'),
  ...each(boolean, 'isFaceForegroundClip', 'faceForegroundAsMainClip'),
  mirrorFaceSide: oneOf('left', 'right'),
  widthReference: oneOf('canvasWidth', 'faceWidth'),
  wordAudioStrategy: oneOf('adapt', 'trim'),
  wordAudioScope: oneOf('word', 'line', 'block', 'broll'),
  ...each(text, 'editType', 'tag', 'field', 'readme', 'brollField', 'brollReadme'),
  multiBrollExpand: oneOf('none', 'all', 'ends', 'first', 'middle', 'last'),
  textStyles: dictionary(runStyle),
})

/**
 * A value in `properties` may be one number or a list, such as `1` or `[1, 0.5]`. `handles` and
 * `propertyReferences` are separate dictionaries, and nothing in the shape requires their keys to
 * match those of `properties`.
 */
const keyframeReference = object({
  ...each(number, 'time', 'timeOffset'),
  ...positionAnchorFields,
  timeReference: oneOf(...GROUP_TIMES, 'clipStart', 'clipEnd', ...BROLL_TIMES),
  properties: dictionary(union(number, list(number))),
  handles: dictionary(object(handleFields)),
  propertyReferences: dictionary(
    object({ reference: positionReference, offsetPercent: number, mirror: boolean }),
  ),
  centerCropOnFace: boolean,
})

/** The custom data with which a template re-derives a clip; nothing is drawn from it. */
export const templateReferenceFields = nonRendering({
  clipReference,
  smartTemplateSceneMediaStart: number,
  smartTemplateFaceFraming: numbers('x', 'y', 'ySizeFrac'),
  smartTemplateTriggers: orNull(numbers('primary', 'secondary')),
  smartTemplateMultiBrollAnchors: numbers(...BROLL_TIMES),
  smartTemplateBrollSlot: pair,
  smartTemplateBrollIndex: number,
  smartTemplateBrollWindow: pair,
  smartTemplateReferenceCrop: quad,
  smartTemplateFaceMatteMain: boolean,
  keyframeReferences: list(keyframeReference),
  captionReferences: list(captionReference),
})
