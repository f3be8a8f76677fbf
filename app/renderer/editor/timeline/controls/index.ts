export { RowToggle } from './control-button.tsx'
export { TimelineControlsBar } from './timeline-controls-bar.tsx'
