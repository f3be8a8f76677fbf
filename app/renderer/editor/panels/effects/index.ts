export { applyEffectPresetToClip, effectFromPreset } from './effect-presets.ts'
export { EffectsPanel } from './effects-panel.tsx'
