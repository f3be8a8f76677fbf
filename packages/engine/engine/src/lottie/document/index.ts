/** What can be said of a Lottie document without playing it. Loads in Node. */

export { auditLottieSource } from './audit.ts'
export { colourChannelsToHex } from './colour-values.ts'
export { type JsonShape, lottieJsonShape, savedLottiePropertyShape } from './json-shape.ts'
export { layerNameOf, LottieLayerTree } from './layer-tree.ts'
export { fieldOf, isRecord, type JsonRecord, recordsOf, textOf } from './loose-json.ts'
export { lottieImportIssueCode, type LottieIssue } from './lottie-issue.ts'
export {
  isLottieGradient,
  LOTTIE_SHAPE_LAYER,
  LOTTIE_SOUND_LAYER,
  LOTTIE_TEXT_LAYER,
  type LottieGradient,
  type LottieProperty,
  LottiePropertyType,
  type LottiePropertyValue,
} from './lottie-property.ts'
export { lottieOverrideValue } from './override-value.ts'
export {
  matchPaletteSlots,
  type PaletteBinding,
  paletteBindingsFromMatches,
  paletteSlotOfColor,
} from './palette-matching.ts'
export { parsePalette } from './parse-palette.ts'
export { allLayersOf, checkLottieStructure, layerListsOf } from './precompositions.ts'
export { bytesOfBase64, parseInlineLottie, resolveLottieImagePaths } from './sources.ts'
