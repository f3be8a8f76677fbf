/*
 * Lists what the import accepts of blending, filters, effects and transitions. The `EF.` payloads
 * are the shapes to which fields of clips, rows, the library and the document delegate by key,
 * while the other entries widen the members of owners. Keys such as `layer` and `document` have
 * entries in other tables too, and the registry merges them.
 */
import {
  blendMode,
  effect,
  effectClipFields,
  effectData,
  effectKeys,
  filter,
  filterData,
  overlayKeys,
  transition,
  transitionData,
  transitionInstance,
} from '../records/effects.ts'
import { boolean, dictionary, each, list, number, orNull, text } from '../shape.ts'
import { clipOwners, payloads, type PolicyTable } from './source-policy.ts'

/**
 * These types get the overlay keys on top of the effect keys; those in the next list get the
 * effect keys only.
 */
const OVERLAY_TYPES = ['video', 'CustomLottieClip', 'lottie']
const OTHER_EFFECT_OWNER_TYPES = [
  'image',
  'gif',
  'shape',
  'text',
  'CustomTextClip',
  'FrameClip',
  'GradientClip',
  'CustomGroupClip',
  'CaptionClip',
]

/**
 * The prefix and the name together must equal the key a field delegates to: `layer.transitions`
 * becomes `EF.layer.transitions`, which the `transitions` field of a row names. Changing one side
 * alone would break the link.
 */
export const effectPolicies: PolicyTable = [
  [
    'layer',
    {
      source: 'Marks rows of effects, transitions and overlays',
      customData: {
        ...each(boolean, 'effectsLayer', 'transitionLayer', 'effectOverlayLayer'),
        effectOverlayAnchorLayerId: text,
      },
    },
  ],
  ...payloads(
    'Blending, filters, effects and transitions, and the rows that hold them',
    {
      blendMode,
      filters: list(filter),
      effects: list(effect),
      'layer.transitions': list(transition),
      'library.effects': list(effectData),
      'library.filters': list(filterData),
      'library.transitions': list(transitionData),
      ...each(orNull(text), 'transitionLayerId', 'effectsLayerId'),
      ...each(list(text), 'effectsLayerIds', 'effectOverlayLayerIds'),
      effectOverlayAnchors: dictionary(orNull(text)),
    },
    'EF.',
  ),
  [
    'document',
    {
      source: 'Presets and overlays of transitions',
      customData: { transitionInstances: dictionary(transitionInstance) },
    },
  ],
  ...clipOwners(OVERLAY_TYPES, {
    source: 'Scene effects of a clip, and its role as an overlay',
    customData: { ...effectKeys, ...overlayKeys },
  }),
  ...clipOwners(OTHER_EFFECT_OWNER_TYPES, {
    source: 'Scene effects of a clip',
    customData: effectKeys,
  }),
  [
    'clip:EffectClip',
    {
      source: 'A scene effect on a row of its own',
      fields: effectClipFields,
      customData: { ...effectKeys, sceneEffectRevision: number },
    },
  ],
]
