export { BlendMode, Effect, EffectShader, EffectWindow } from './effect.ts'
export { LottieColor, LottieOverride, LottiePaint } from './lottie-override.ts'
export { AudioFade, AudioTrack, TransitionSound } from './sound.ts'
export { Transition, TransitionOverlay, TransitionShader } from './transition.ts'
