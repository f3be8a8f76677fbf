export { BriefClips } from './brief-clips.tsx'
export { useChosenBrief } from './use-chosen-brief.ts'
