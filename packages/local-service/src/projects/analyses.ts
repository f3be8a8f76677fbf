import { readFileSync } from 'node:fs'

import type { QualityAnalysis } from '@kavrix/service-records'

export type Verdict = 'good' | 'fair' | 'poor'

/** Nothing here judges a recording: there is one written report for each verdict. */
export const ANALYSES = JSON.parse(
  readFileSync(new URL('../../content/analyses.json', import.meta.url), 'utf8'),
) as Record<Verdict, QualityAnalysis>

export function analysisFor(score: number): QualityAnalysis {
  if (score >= 80) return ANALYSES.good
  return score >= 50 ? ANALYSES.fair : ANALYSES.poor
}
