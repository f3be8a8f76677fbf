export { BlendMode, Effect, EffectShader, EffectWindow } from './effect.ts'
export { Transition, TransitionOverlay, TransitionShader } from './transition.ts'
