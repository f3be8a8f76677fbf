export { TimelineMinimap } from './timeline-minimap.tsx'
