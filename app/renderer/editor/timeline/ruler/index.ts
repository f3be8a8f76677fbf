export { Playhead } from './playhead.tsx'
export { TimeRuler } from './time-ruler.tsx'
export { pointedTimeOf, useSeeking } from './use-seeking.ts'
