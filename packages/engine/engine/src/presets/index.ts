/** The effects and transitions that documents can name, as plain data. Loads in Node. */

export {
  CLIP_FILTERS,
  EFFECT_PRESETS,
  type EffectPreset,
  presetDefaults,
  resolvePresetProperties,
  SCENE_FILTERS,
} from '../effects/catalogue/index.ts'
export { fromUniformName } from '../shader-dialect/index.ts'
export type { ShaderProperty } from '../shader-properties/index.ts'
export { TRANSITIONS } from '../transitions/catalogue/index.ts'
