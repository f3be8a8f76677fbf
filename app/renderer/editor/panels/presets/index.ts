/** The service's effect and transition presets, and the grid in which both panels offer them. */

export { convertPreset, type PresetFinding, reportPresetFindings } from './preset-findings.ts'
export { PresetCard } from './preset-card.tsx'
export { PresetPanel } from './preset-panel.tsx'
export {
  EffectPresetItem,
  effectPresetItemOf,
  TransitionPresetItem,
  transitionPresetItemOf,
} from './preset-items.ts'
