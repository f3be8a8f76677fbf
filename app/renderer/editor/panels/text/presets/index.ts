/** Texts made from records of the older editor's format. Loads the importer. */

export { insertAnimatedText } from './animated-text.ts'
export {
  presetTextAnimations,
  type TextAnimationPreset,
  textAnimationsOf,
  type TextPhase,
} from './animation-presets.ts'
export { defaultTextClip, hookTextPresetClip } from './text-presets.ts'
