import type { TFunction } from 'i18next'

import type { AgentBrief, BriefEstimate, LevelEstimates } from '../../../foundation/api/index.ts'
import { type BriefLevel, briefLevelOf } from '../draft/index.ts'

/** The level in force, unless the service offers only the other one. */
export function chosenLevelOf(
  brief: AgentBrief,
  level: BriefLevel | null,
  estimates: LevelEstimates | null,
): BriefLevel {
  const inForce = briefLevelOf(brief, level)
  return (
    ([inForce, 'basic', 'advanced'] as const).find((each) => estimates?.[each] !== null) ?? inForce
  )
}

export function estimateTimeLabel(
  t: TFunction<'assistant'>,
  { minutesMin, minutesMax }: BriefEstimate,
): string {
  const stepsOf = (step: number) => ({
    min: Math.max(1, Math.floor(minutesMin / step)),
    max: Math.ceil(minutesMax / step),
  })
  if (minutesMax < 1) return t('brief.estimate.time_soon')
  if (minutesMax <= 2) return t('brief.estimate.time_minutes', { min: 1, max: 2 })
  if (minutesMax < 10) return t('brief.estimate.time_minutes', stepsOf(1))
  if (minutesMax >= 60) return t('brief.estimate.time_hours', stepsOf(60))
  const { min, max } = stepsOf(5)
  return t('brief.estimate.time_minutes', { min: min * 5, max: max * 5 })
}
