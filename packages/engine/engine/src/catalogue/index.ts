/** What ships with the product, and the fixed tables of the older editor's projects. */

export { setStaticAssetsBase, staticAssetUrl } from '../configuration/index.ts'
export {
  CAPTION_REFERENCE_PATH,
  CAPTION_STYLE_KEYS,
  COLOR_ALPHA_KEYS,
  COLOR_KEYS,
  type ColorHolder,
  type ColorVisit,
  expandHexColor,
  INHERITABLE_RUN_COLOR_KEYS,
  isVisibleHexColor,
  listStyleColors,
  LOTTIE_COLOR_PROPERTY_TYPES,
  paletteSlotPaths,
  replaceStyleColor,
  SHAPE_COLOR_PATH,
  type StyleColorWalk,
  TRANSITION_WALK_SKIP_KEYS,
  writeColor,
} from './legacy-colours.ts'
export { convertFadeCurve } from './legacy-fades.ts'
export {
  animatorRestPose,
  BACKGROUND_ANIMATION_EASINGS,
  drawnBackgrounds,
  fontSizeValue,
  normalizeTextColor,
  PASSTHROUGH_TEXT_FIELDS,
  SLIDE_DIRECTIONS,
  TEXT_STYLE_GROUPS,
  TEXT_TRACK_PATHS,
  textTextureKey,
} from './legacy-text.ts'
export {
  assertKnownFields,
  exactQuotient,
  legacySecondsToTicks,
  objectOrEmpty,
} from './legacy-values.ts'
export {
  isPlaceholderImage,
  LUT_FILES,
  type LutId,
  placeholderImageUrl,
} from './static-catalogue.ts'
export {
  HALO_EFFECT_DEFAULTS,
  TRANSITION_DEFAULTS,
  uniformKeyOf,
} from './legacy-shader-defaults.ts'
