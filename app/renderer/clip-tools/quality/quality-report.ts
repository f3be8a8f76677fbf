/*
 * Turns a project's stored analysis into an ordered list of rows and one total. The hook reads the
 * project through the query cache, flattens its analysis into rows, and averages them when the
 * result brings no score of its own. The panel and the small ring on the tab both call it, and
 * they share one cache entry per project.
 */
import { skipToken, useQuery } from '@tanstack/react-query'

import type { CollectionResult } from '../../features/collection-results/index.ts'
import { type QualityAnalysis, useDomain } from '../../foundation/api/index.ts'

const RECORDING_CHECKS = ['framing', 'light', 'sound', 'motion'] as const

export type QualityVerdict = 'good' | 'fair' | 'poor'

export type QualityRow = {
  check: 'hook' | 'script' | (typeof RECORDING_CHECKS)[number]
  /** 0 to 100. */
  score: number
  /** "good", or the check and its issue, as in "light.dark". */
  advice: string
  seconds: number
}

/**
 * Both bounds belong to the better verdict: 80 is good, 79 and 50 are fair, 49 is poor.
 */
export function qualityVerdict(score: number): QualityVerdict {
  if (score >= 80) return 'good'
  return score >= 50 ? 'fair' : 'poor'
}

/**
 * Missing parts give no row, and a missing analysis gives an empty list.
 */
function qualityRows({ hook, script, recording }: QualityAnalysis = {}): QualityRow[] {
  const qualityRowOf = (
    check: QualityRow['check'],
    score: number,
    issue?: string | null,
    seconds = 0,
  ) => ({
    check,
    score,
    advice: issue ? `${check}.${issue}` : 'good',
    seconds,
  })
  // The order here is the order on screen. A hook without an issue gets "hook.good", not plain
  // "good", so that it can have advice of its own that names the seconds.
  return [
    hook && qualityRowOf('hook', hook.score, hook.issues?.[0] ?? 'good', hook.seconds),
    script && qualityRowOf('script', script.score, script.toFix?.[0]),
    ...RECORDING_CHECKS.map((check) => {
      const part = recording?.[check]
      return part && qualityRowOf(check, part.score, part.issue)
    }),
  ].filter((row) => row !== undefined)
}

export function useQualityReport({ projectId, hasQualityAnalysis, score }: CollectionResult) {
  const { domain } = useDomain()
  const { data, isLoading } = useQuery({
    queryKey: ['projects', 'detail', projectId],
    queryFn:
      projectId && hasQualityAnalysis
        ? () => domain.getProjectContext().getProjectById(projectId, { shouldReadDocument: false })
        : skipToken,
  })
  const rows = qualityRows(data?.analysis)
  // Scores of 85, 84, 40 and 95 add up to 304 and average 76.
  const sum = rows.reduce((total, row) => total + row.score, 0)
  return {
    isLoading,
    rows,
    score: score ?? (rows.length > 0 ? Math.round(sum / rows.length) : null),
  }
}
