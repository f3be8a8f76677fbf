export { createAudioTransport } from './output/audio-transport.ts'
export type { AudioTransport, OutputTimestamp } from './output/audio-transport.ts'
export type { AudioCapture } from './output/master-capture.ts'
export {
  addAudioPlanItem,
  diffAudioItem,
  emptyAudioPlan,
  envelopeGainAt,
  normalizeAudioItem,
} from './plan/audio-plan.ts'
export type { AudioPlan, AudioPlanItem, AudioPlanItemInput } from './plan/audio-plan.ts'
export {
  audibleTicksAt,
  audioRuntimePosition,
  outputLatencyAt,
  outputTimeAt,
} from './runtime/audio-runtime.ts'
export type { AudioDemand, AudioRuntime, AudioRuntimeState } from './runtime/audio-runtime.ts'
export {
  createAudioRuntime,
  disposeAudioRuntime,
  resumeAudioOutput,
} from './runtime/create-audio-runtime.ts'
export { audioCoversPosition, updateAudioRuntime } from './runtime/update-audio-runtime.ts'
export type { AudioRuntimeStatus } from './runtime/update-audio-runtime.ts'
export { offlineAudioFormat, planOfflineAudio } from './offline/plan-offline-audio.ts'
export type { OfflineAudioFormat, OfflineAudioPlan } from './offline/plan-offline-audio.ts'
export { closeOfflineAudio, renderVoicesOffline } from './offline/render-voices-offline.ts'
export type { RenderedBlock } from './offline/render-voices-offline.ts'
export { AudioChannelMismatchError } from './voices/decoded-sound.ts'
