export { type SidePanels, sidePanels } from './side-panels.ts'
export { timelinePresets } from './timeline-presets.ts'
