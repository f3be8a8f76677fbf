export { VoiceOverPanel } from './voice-over-panel.tsx'
