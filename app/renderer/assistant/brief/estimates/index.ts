export { chosenLevelOf, estimateTimeLabel } from './estimate-rules.ts'
export { useBriefEstimates } from './use-brief-estimates.ts'
