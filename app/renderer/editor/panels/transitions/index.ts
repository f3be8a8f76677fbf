export { isTransitionApplyToAll } from './apply-to-all.ts'
export { applyTransitionPresetAtCut, transitionFromPreset } from './transition-presets.ts'
export { TransitionsPanel } from './transitions-panel.tsx'
