export { convertLegacyTextAnimation } from './legacy-tween.ts'
export { legacyLoopPresets, type LoopPreset } from './loop-presets.ts'
export { convertTextAnimator } from './text-animator.ts'
export { convertTextEasing } from './text-easing.ts'
