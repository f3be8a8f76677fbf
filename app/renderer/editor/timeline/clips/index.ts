export { TimelineRow } from './timeline-row.tsx'
