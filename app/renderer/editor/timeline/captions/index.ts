export { CaptionsLane, CaptionsLayerToggle } from './captions-lane.tsx'
