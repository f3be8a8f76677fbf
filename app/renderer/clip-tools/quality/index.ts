/** The service's analysis of a result, to read. */

export { QualityPanel } from './quality-panel.tsx'
export { useQualityReport } from './quality-report.ts'
export { ScoreRing } from './score-ring.tsx'
