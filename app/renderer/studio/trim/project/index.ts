export { StudioProvider, useStudio } from './studio-provider.tsx'
export type { StudioClip } from './studio-state.ts'
