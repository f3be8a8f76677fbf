/** The effects and transitions that documents can name, as plain data. Loads in Node. */

export {
  CLIP_FILTERS,
  DEGREES_TO_RADIANS,
  EFFECT_PRESETS,
  type EffectCategory,
  type EffectPreset,
  type EffectSlider,
  presetDefaults,
  type PresetProperties,
  resolvePresetProperties,
  SCENE_FILTERS,
  type ShaderFilter,
  sliderProperty,
} from '../effects/catalogue/index.ts'
export { fromUniformName, toUniformName } from '../shader-dialect/index.ts'
export type { ShaderProperty } from '../shader-properties/index.ts'
export { type TransitionDefinition, TRANSITIONS } from '../transitions/catalogue/index.ts'
