export { BriefClips } from './brief-clips.tsx'
export { withoutIdleClips } from './chosen-clips.ts'
