export { BriefClips } from './brief-clips.tsx'
