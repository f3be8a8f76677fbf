export { CLIP_FILTERS } from './clip-filters.ts'
export {
  EFFECT_PRESETS,
  type EffectPreset,
  presetDefaults,
  resolvePresetProperties,
} from './effect-presets.ts'
export { SCENE_FILTERS } from './scene-filters.ts'
export { FILTER_HEAD, type ShaderFilter } from './shader-filter.ts'
