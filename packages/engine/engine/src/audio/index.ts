export { isDecoderWorkerLoading } from './decoding/worker-audio-decoder.ts'
export { createAudioTransport } from './output/audio-transport.ts'
export type { AudioTransport } from './output/audio-transport.ts'
export { addAudioPlanItem, emptyAudioPlan, normalizeAudioItem } from './plan/audio-plan.ts'
export type { AudioPlan, AudioPlanItem } from './plan/audio-plan.ts'
export { audibleTicksAt, outputLatencyAt } from './runtime/audio-runtime.ts'
export type { AudioDemand, AudioRuntime } from './runtime/audio-runtime.ts'
export {
  createAudioRuntime,
  disposeAudioRuntime,
  resumeAudioOutput,
} from './runtime/create-audio-runtime.ts'
export { forgetFailedSound } from './runtime/reconcile-voices.ts'
export { audioCoversPosition, updateAudioRuntime } from './runtime/update-audio-runtime.ts'
export type { AudioRuntimeStatus } from './runtime/update-audio-runtime.ts'
export { offlineAudioFormat, planOfflineAudio } from './offline/plan-offline-audio.ts'
export { closeOfflineAudio, renderVoicesOffline } from './offline/render-voices-offline.ts'
