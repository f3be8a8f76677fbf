export { BlendMode, Effect, EffectShader, EffectWindow } from './effect.ts'
export { Transition, TRANSITION_TYPES, TransitionOverlay, TransitionShader } from './transition.ts'
