export { CLIP_FILTERS } from './clip-filters.ts'
export {
  DEGREES_TO_RADIANS,
  EFFECT_PRESETS,
  type EffectCategory,
  type EffectPreset,
  type EffectSlider,
  presetDefaults,
  type PresetProperties,
  resolvePresetProperties,
  sliderProperty,
} from './effect-presets.ts'
export { SCENE_FILTERS } from './scene-filters.ts'
export { FILTER_HEAD, type ShaderFilter } from './shader-filter.ts'
