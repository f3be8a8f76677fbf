export { useVoiceOverTimeline } from './use-voice-over-timeline.tsx'
