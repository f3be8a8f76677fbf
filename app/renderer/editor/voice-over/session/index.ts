export { LEVEL_SECONDS } from './level-sampler.ts'
export {
  useOwnVoiceOverSession,
  useVoiceOverErrorToast,
  useVoiceOverSession,
  useVoiceOverState,
  VoiceOverSessionContext,
} from './session-hooks.ts'
export { accessIssueOf } from './take-devices.ts'
export { takeLaneRow, takeStartTicks } from './take-lane.ts'
export { useTakeTime } from './take-time.ts'
export type { VoiceOverSession } from './voice-over-session.ts'
