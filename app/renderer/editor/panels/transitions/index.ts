export { isTransitionApplyToAll } from './apply-to-all.ts'
export {
  applyTransitionPresetAtCut,
  transitionFromPreset,
  transitionOverlayFromPreset,
} from './transition-presets.ts'
export { TransitionsPanel } from './transitions-panel.tsx'
