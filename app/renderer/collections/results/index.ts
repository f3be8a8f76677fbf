export { ResultsRail } from './results-rail.tsx'
export { EmptySearch, ResultsSearchField } from './results-search.tsx'
export { useWhySummary, WhySummary } from './why-summary.tsx'
