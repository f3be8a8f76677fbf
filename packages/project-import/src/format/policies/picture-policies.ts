/*
 * Lists what the import accepts of a clip's crop, masks, frames, gradients and shapes, and of a
 * project's palette and backgrounds. It fills three tables, which the registry takes at different
 * places in its order. Clip types that share custom data are named once in a list, and
 * `clipOwners` turns the list into one entry for each type.
 */
import { backgroundSource } from '../records/document.ts'
import {
  clipMask,
  colorReference,
  faceSideFields,
  frameClipFields,
  frameStyleFields,
  gradientClipFields,
  lottieClipFields,
  shapeStyleFields,
} from '../records/graphics.ts'
import { backgroundSpec, layoutKeys, palette } from '../records/scenes.ts'
import { templateReferenceFields } from '../records/templates.ts'
import {
  boolean,
  each,
  list,
  number,
  numberMap,
  numbers,
  object,
  oneOf,
  orNull,
  text,
  textMap,
} from '../shape.ts'
import { clipOwners, payloads, type PolicyTable } from './source-policy.ts'

const LOTTIE_TYPES = ['CustomLottieClip', 'lottie']
/**
 * Used twice below, each time with other types added: for template references and for split
 * screens and backgrounds. A type added here gains both sets of keys.
 */
const SCENE_TYPES = [
  'video',
  'image',
  'gif',
  'CustomTextClip',
  'CustomGroupClip',
  'GradientClip',
  'FrameClip',
  ...LOTTIE_TYPES,
]

/**
 * The prefix gives `A.crop`, `A.cornerRadiusPercent` and so on, to which the clip's custom-data
 * keys and its style delegate. This crop names its four sides, while the style's own `crop` is a
 * quad, so one cannot be read as the other.
 */
export const clipGeometryPolicies: PolicyTable = payloads(
  'What a clip remembers of its crop, face and corners',
  {
    crop: numbers('left', 'top', 'right', 'bottom'),
    referenceFaceInAsset: numbers('x', 'y', 'width', 'height', 'assetWidth', 'assetHeight'),
    relativeCornerRadius: boolean,
    cornerRadiusPercent: number,
  },
  'A.',
)

/**
 * A Lottie type gets two entries here, one with custom data and one with fields. They share a key,
 * and the merge keeps both. Entries under `clip:` are found through the clip's owner, those under
 * `style:` by `clipStyleShapeOf`.
 */
export const maskAndShapePolicies: PolicyTable = [
  ...payloads('Clips that mask another', { 'G.clipMasks': list(clipMask) }),
  ...clipOwners([...SCENE_TYPES, 'audio', 'GroupClip', 'FaceClip'], {
    source: 'How a template placed the clip',
    customData: templateReferenceFields,
  }),
  ...clipOwners(LOTTIE_TYPES, {
    source: 'An animation and its edited properties',
    fields: lottieClipFields,
  }),
  ['clip:FrameClip', { source: 'The picture and size of a frame', fields: frameClipFields }],
  ['clip:GradientClip', { source: 'The stops and size of a gradient', fields: gradientClipFields }],
  ['clip:FaceClip', { source: "The side of a template's face", fields: faceSideFields }],
  ['style:FrameClip', { source: 'The outline and border of a frame', fields: frameStyleFields }],
  ['style:FaceClip', { source: "The side of a template's face", fields: faceSideFields }],
]

/**
 * The `H.` payloads serve the fields of a group. `groupTextProperties` is the one whose key
 * differs from its field, which is called `textProperties`. The payload for the resized display
 * passes no prefix, so its key is written out whole.
 */
export const referencePolicies: PolicyTable = [
  ...payloads(
    'Texts and colours that the members of a group share',
    {
      groupTextProperties: textMap(list(text)),
      propertiesTextReferences: textMap(text),
      colorReferences: numberMap(list(colorReference)),
      currentPalette: orNull(palette),
    },
    'H.',
  ),
  ...payloads('How clips follow a resized display', {
    'H.settings.viewAutoLayoutOnResize': oneOf('none', 'both', 'prefer-width', 'prefer-height'),
  }),
  [
    'document',
    {
      source: "The project's palette and background",
      customData: {
        palette,
        ...each(backgroundSpec, 'sceneBackgroundProject', 'projectBackground'),
        applyToAllSettings: object(each(boolean, 'captions', 'framing', 'filters', 'transitions')),
      },
    },
  ],
  [
    'layer',
    {
      source: 'Marks rows of backgrounds',
      customData: each(
        boolean,
        'sceneBackgroundLayer',
        'motionBackgroundLayer',
        'motionBackgroundProjectLayer',
        'backgroundLayer',
        'hiddenInTimeline',
      ),
    },
  ],
  [
    'media',
    { source: 'Marks a background', customData: { isBackground: boolean, backgroundSource } },
  ],
  ['style:shape', { source: 'The outline and paint of a shape', fields: shapeStyleFields }],
  ...clipOwners([...SCENE_TYPES, 'shape', 'ColorClip'], {
    source: "A clip's split screen and background",
    customData: layoutKeys,
  }),
]
