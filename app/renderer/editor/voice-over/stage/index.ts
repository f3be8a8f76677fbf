export { RecBadge } from './rec-badge.tsx'
export { VoiceOverPrompter } from './voice-over-prompter.tsx'
export { VoiceOverStage } from './voice-over-stage.tsx'
