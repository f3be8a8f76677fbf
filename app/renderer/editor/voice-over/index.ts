export { useVoiceOverTimeline } from './lane/index.ts'
export { VoiceOverPanel } from './panel/index.ts'
export {
  useOwnVoiceOverSession,
  useVoiceOverState,
  type VoiceOverSession,
  VoiceOverSessionContext,
} from './session/index.ts'
export { VoiceOverPrompter, VoiceOverStage } from './stage/index.ts'
