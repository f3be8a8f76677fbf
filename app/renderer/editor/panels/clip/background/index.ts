export { backgroundTarget } from './background-edits.ts'
export { BackgroundPanel } from './background-panel.tsx'
