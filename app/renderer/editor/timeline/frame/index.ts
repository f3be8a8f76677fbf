export type { TimelineVoiceOver } from './row-slots.tsx'
export { TimelineProvider } from './timeline-provider.tsx'
